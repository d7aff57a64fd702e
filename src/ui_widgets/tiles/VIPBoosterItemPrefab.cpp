/*
 * Shows a booster's picture and text, and keeps its description for the hint. The forms for a
 * booster or a bonus store this information first and then draw from it as a bare picture without
 * an entry. A reward uses the inherited forms instead, and its text takes the bonus colour once
 * the stored booster is unlocked.
 */
#include "ui_widgets/tiles/VIPBoosterItemPrefab.h"

#include "economy/boosters/VIP.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Strings.h"
#include "engine/ui/Text.h"
#include "ui_widgets/hints/UIItemHint.h"
#include "ui_widgets/texts/CounterText.h"

FIELDS(VIPBoosterItemPrefab, bonusColor, booster, hintTarget, boosterDescription, boosterIcon)

void VIPBoosterItemPrefab::Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
                                bool useFontColorSettings) {
    ItemPrefab::Init(entry, color, text, isActive, useFontColorSettings);
    // Set after the base has drawn, so it wins over the base's colour, and it applies even when
    // useFontColorSettings is false.
    if (Text) Text->SetColor(VIP::BoosterIsUnlocked(booster) ? bonusColor : color);
}

void VIPBoosterItemPrefab::Init(const BoosterBonus* bonus) {
    if (bonus) SetBoosterInfo(*bonus);
    else SetBoosterInfo("", nullptr);
    Init(boosterIcon.Get(), bonus ? bonus->Title() : "", false);
}

void VIPBoosterItemPrefab::Init(BoosterType type) {
    SetBoosterInfo(type);
    // With no description or no icon the tile keeps the look it had.
    if (!IsBoosterInfoEmpty()) Init(boosterIcon.Get(), boosterDescription, false);
}

void VIPBoosterItemPrefab::SetBoosterInfo(const BoosterBonus& bonus) {
    SetBoosterInfo(bonus.Description(), bonus.Icon());
}

void VIPBoosterItemPrefab::SetBoosterInfo(BoosterType type) {
    // Stored even if the booster has no settings, because the text colour depends on it.
    booster = type;
    SetBoosterInfo(VIP::GetSettings(type));
}

void VIPBoosterItemPrefab::SetBoosterInfo(const BoosterSettings* settings) {
    if (settings) SetBoosterInfo(settings->Description(), settings->Icon);
}

void VIPBoosterItemPrefab::SetBoosterInfo(std::string description, Sprite* icon) {
    boosterDescription = std::move(description);
    boosterIcon = icon;
}

// One missing part is enough to count as empty, and then ShowHint does nothing.
bool VIPBoosterItemPrefab::IsBoosterInfoEmpty() const { return boosterDescription.empty() || !boosterIcon; }

void VIPBoosterItemPrefab::BonusMode(int from, int target) {
    if (!Text) return;
    // The starting number is written first, so it is there before the counter runs, and it stays
    // if the text has no CounterText.
    Text->SetText(ToText(from));
    if (auto* counter = Text->GetComponent<CounterText>()) counter->RunCounter(from, target);
}

void VIPBoosterItemPrefab::ShowHint() {
    UIItemHint* hint = UIItemHint::Find();
    if (!hint || !showHint || IsBoosterInfoEmpty()) return;
    hint->Init("", boosterDescription, nullptr, hintTarget ? hintTarget.Get() : &GetObject());
}
