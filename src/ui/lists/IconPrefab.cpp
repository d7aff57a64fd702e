/*
 * Fills an entry with a picture and a caption, and switches it between colour and grey. The Init
 * overloads narrow down to the one with a sprite and a text, which sets the sound state, picture
 * and caption in turn. Enabling shows the caption's panel again and, with UseAnimDelay, starts a
 * routine that holds the animation and sound until the entry's turn. Picture, caption and animator
 * are optional.
 */
#include "ui/lists/IconPrefab.h"

#include "core/ILabeledIcon.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Material.h"
#include "engine/object/Fields.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/Materials.h"
#include "ui/lists/GUIItemAnimDelay.h"

FIELDS(IconPrefab, Image, Text, TextPanel, UseAnimDelay, ItemAnim, _active, lockedGroup, defaultMaterial)

static constexpr float lockedAlpha = 0.55f;

void IconPrefab::Init(bool playSound) {
    if (playSound) Init();
    else SetInitialized(true);
}

void IconPrefab::Init(Sprite* sprite, std::string_view text, bool useFontColorSettings) {
    // With a delay the sound is left to Appear, or it would be heard before the entry's turn.
    Init(!UseAnimDelay);
    SetImage(sprite);
    if (!Text) return;
    if (TextPanel) TextPanel->SetActive(!text.empty());
    Text->SetText(text);
    if (useFontColorSettings && !text.empty()) ExtendedChangeColor(StandartColor(), Text);
}

void IconPrefab::Init(Sprite* sprite, Color color, std::string_view text, bool useFontColorSettings) {
    // Passes false so that the standard colour is not applied; the caller's colour follows below.
    Init(sprite, text, false);
    if (useFontColorSettings) ExtendedChangeColor(color, Text);
}

void IconPrefab::InitLabeled(const ILabeledIcon* iconWithText, bool useFontColorSettings) {
    if (iconWithText) Init(iconWithText->Icon(), iconWithText->Label(), useFontColorSettings);
    else Init(nullptr, "?", false);
}

void IconPrefab::SetActive(bool value) {
    // An unchanged value does nothing, so the hook runs only on a real change; OnWake applies the
    // initial state.
    if (std::exchange(_active, value) != value) ShowActive(value);
}

void IconPrefab::ShowActive(bool isActive) {
    // The picture's own material is fetched before the grey one is set. The other way round, the
    // grey one would be remembered as its own.
    if (Material* own = DefaultMaterial()) Image->SetMaterial(isActive ? own : Materials::Get(MaterialType::Grayscale));
    if (!lockedGroup) return;
    lockedGroup->SetGrey(!isActive);
    lockedGroup->SetAlpha(isActive ? 1 : lockedAlpha);
}

Material* IconPrefab::DefaultMaterial() {
    if (!Image) return nullptr;
    if (!defaultMaterial) defaultMaterial = &Image->GetMaterial();
    return defaultMaterial;
}

void IconPrefab::SetImage(Sprite* sprite) {
    if (Image) Image->SetSprite(sprite);
}

void IconPrefab::SetAnimSpeed(float speed) {
    if (ItemAnim) ItemAnim->SetSpeed(speed);
}

float IconPrefab::TextSize() const { return Text ? Text->FontSize() : 0; }

void IconPrefab::SetTextSize(float value) {
    if (Text) Text->SetFontSize(value);
}

void IconPrefab::OnLoaded() {
    if (!TextPanel && Text) TextPanel = &Text->GetObject();
}

void IconPrefab::OnEnable() {
    if (UseAnimDelay) StartRoutine(appearing, Appear());
    // Undoes the hiding by an earlier empty text. Init therefore has to come after the entry is
    // shown, or the panel of an empty caption would reappear.
    if (TextPanel) TextPanel->SetActive(true);
}

Routine IconPrefab::Appear() {
    SetAnimSpeed(0);
    co_await GUIItemAnimDelay::WaitForTurn(this);
    SetAnimSpeed(1);
    // Calls the sound directly, because Init has by then usually marked the entry and would play
    // nothing.
    PlayAppearSound();
}
