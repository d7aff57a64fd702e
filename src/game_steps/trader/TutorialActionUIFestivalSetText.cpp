/*
 * Hands the text and the picture to the festival window if there is one; without a window the step
 * still completes.
 */
#include "game_steps/trader/TutorialActionUIFestivalSetText.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_economy/trader/UINewFestivalInterface.h"
#include "ui/windows/GUIManager.h"

FIELDS(TutorialActionUIFestivalSetText, Text, Image)
CONSTANTS(TutorialActionUIFestivalSetText, Name)

void TutorialActionUIFestivalSetText::Begin() {
    if (auto* window = GUIManager::GetWindow<UINewFestivalInterface>()) window->SetText(Text.Get(), Image);
    Complete();
}
