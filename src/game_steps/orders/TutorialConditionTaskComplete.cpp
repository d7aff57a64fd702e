#include "game_steps/orders/TutorialConditionTaskComplete.h"

#include "engine/object/Fields.h"
#include "quests/orders/Tasks.h"

FIELDS(TutorialConditionTaskComplete, TaskID)
CONSTANTS(TutorialConditionTaskComplete, Name)

void TutorialConditionTaskComplete::Begin() { Tasks::OnGlobalQuestComplete.AddOnce<&Self::OnTaskComplete>(this); }
void TutorialConditionTaskComplete::End() { Tasks::OnGlobalQuestComplete.Remove<&Self::OnTaskComplete>(this); }

void TutorialConditionTaskComplete::OnTaskComplete(Tasks&, const SharedOrder& order) {
    if (IsPlaying() && (!TaskID || TaskID->id == order->OwnerID)) Complete();
}
