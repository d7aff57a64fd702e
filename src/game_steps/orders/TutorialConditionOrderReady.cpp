/*
 * Completes at once if there is no board, or if it is available and has its rewards; otherwise
 * each availability event of that board repeats the test for rewards.
 */
#include "game_steps/orders/TutorialConditionOrderReady.h"

#include "engine/object/Fields.h"
#include "game_economy/board/EntityBoard.h"

FIELDS(TutorialConditionOrderReady)
CONSTANTS(TutorialConditionOrderReady, Name)

void TutorialConditionOrderReady::Begin() {
    target = GetTarget<EntityBoard>();
    if (!target || (target->GotRewards() && target->IsAvailable())) Complete();
    else Listen<&Self::OnAvailable>(target->OnAvailable);
}

void TutorialConditionOrderReady::OnAvailable() {
    if (target && target->GotRewards()) Complete();
}
