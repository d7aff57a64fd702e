/*
 * Looks on each update for one combined id, made from the order and its kind, among the book's
 * completed premades.
 */
#include "game_steps/orders/TutorialConditionPremadeDone.h"

#include "engine/object/Fields.h"
#include "quests/orders/Tasks.h"

FIELDS(TutorialConditionPremadeDone, TaskID, PremadeID)
CONSTANTS(TutorialConditionPremadeDone, Name)

void TutorialConditionPremadeDone::StageUpdate() {
    // Without a kind it looks for -1, the id that TutorialConditionQuestNone reads as not premade.
    const int id = TaskID ? QuestInfo::MakeComplexID(PremadeID, TaskID->id) : -1;
    if (std::ranges::count(Tasks::Current()->CompletePremades(), id) > 0) Complete();
}
