/*
 * Sets the visibility of the pointers that belong to this script's root, and completes at once.
 */
#include "game_steps/pointers/QuestActionsArrowsEnable.h"

#include "engine/object/Fields.h"
#include "quests/steps/TutorialBase.h"
#include "ui/pointers/FloatingGUI.h"

FIELDS(QuestActionsArrowsEnable, IsVisible)
CONSTANTS(QuestActionsArrowsEnable, Name)

void QuestActionsArrowsEnable::Begin() {
    FloatingGUI::SetVisible(Root(), IsVisible);
    Complete();
}
