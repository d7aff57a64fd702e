/*
 * Completes on the first finished order whose owner id matches TaskID, from whichever book reports
 * it; orders finished before the step began don't count.
 */
#include "game_steps/orders/TutorialConditionTaskComplete.h"

#include "engine/object/Fields.h"
#include "quests/orders/Tasks.h"

FIELDS(TutorialConditionTaskComplete, TaskID)
CONSTANTS(TutorialConditionTaskComplete, Name)

void TutorialConditionTaskComplete::Begin() { Listen<&Self::OnTaskComplete>(Tasks::OnGlobalQuestComplete); }

void TutorialConditionTaskComplete::OnTaskComplete(Tasks&, const SharedOrder& order) {
    if (!TaskID || TaskID->id == order->OwnerID) Complete();
}
