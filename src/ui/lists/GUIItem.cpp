/*
 * Gives list entries their appear sound and their caption colours. Init plays the sound only while
 * the entry is uninitialised, and Deinit arms it again.
 */
#include "ui/lists/GUIItem.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "presentation/effects/AudioController.h"

FIELDS(GUIItem, index, SoundOnAppear)

void GUIItem::Init() {
    if (!initialized) PlayAppearSound();
    initialized = true;
}

void GUIItem::PlayAppearSound() const {
    if (!SoundOnAppear.empty()) AudioController::Play(SoundOnAppear);
}

void GUIItem::ExtendedChangeColor(Color color, Text* text) {
    if (!text) return;
    // Colours other than the good and bad ones, the warning colour included, get the standard
    // outline.
    const Color effect = color == BadColor()    ? BadOutlineColor()
                         : color == GoodColor() ? GoodOutlineColor()
                                                : StandartOutlineColor();
    text->SetColor(color);
    text->SetOutlineColor(effect);
    text->SetShadowColor(effect);
}
