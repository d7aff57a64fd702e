/*
 * Hands a quest's mode, texts and reward to the widgets of its tile. The mode and the texts are
 * read back from those widgets and not kept here as well, so the widgets must be bound before any
 * of these calls.
 */
#include "windows/reward_quests/UIQuestBox.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "ui_widgets/tiles/ItemPrefab.h"

FIELDS(UIQuestBox, questButton, title, description, reward, mode)
METHODS(UIQuestBox, TapButton)

void UIQuestBox::SetReward(const Item& item) {
    constexpr double usualGems = 10;
    // The ten gems only stand in for an empty item on the tile; nothing is given here.
    reward->ShowPlainCount(item ? item : Item(Item::Gem(), usualGems));
}

UIQuestBox::Modes UIQuestBox::Mode() const { return Modes(mode->Mode()); }
void UIQuestBox::SetMode(Modes value) { mode->SetMode(value); }
const std::string& UIQuestBox::Title() const { return title->GetText(); }
void UIQuestBox::SetTitle(std::string_view value) { title->SetText(std::string(value)); }
const std::string& UIQuestBox::Description() const { return description->GetText(); }
void UIQuestBox::SetDescription(std::string_view value) { description->SetText(std::string(value)); }
