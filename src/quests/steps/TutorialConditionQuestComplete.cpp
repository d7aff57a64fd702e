/*
 * Completes at once if there is no quest, or if it is complete already and that counts; otherwise
 * it may subscribe to the completion event and wait for its own quest. End takes the subscription
 * back.
 */
#include "quests/steps/TutorialConditionQuestComplete.h"

#include "engine/object/Fields.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"

FIELDS(TutorialConditionQuestComplete, Quest, ExecuteIfAlreadyComplete, ExecuteAfterComplete)
CONSTANTS(TutorialConditionQuestComplete, Name)

void TutorialConditionQuestComplete::Begin() {
    QuestManager* quests = QuestManager::Current();
    // With a quest and both flags off, nothing here completes the step: it holds until its owner
    // is moved from outside.
    if (!Quest || (ExecuteIfAlreadyComplete && quests && quests->IsComplete(Quest))) Complete();
    else if (ExecuteAfterComplete)
        QuestManager::OnQuestComplete.AddOnce<&TutorialConditionQuestComplete::OnQuestComplete>(this);
}

void TutorialConditionQuestComplete::End() {
    // The event is static and outlives the turn, which may end before the quest does.
    QuestManager::OnQuestComplete.Remove<&TutorialConditionQuestComplete::OnQuestComplete>(this);
}

void TutorialConditionQuestComplete::OnQuestComplete(QuestActionsOrder& instance) {
    if (IsPlaying() && instance.OwnerQuest == Quest) Complete();
}

std::string TutorialConditionQuestComplete::Autoname() const {
    return TutorialCondition::Autoname() + (Quest ? ": " + Quest->Name() : "");
}
