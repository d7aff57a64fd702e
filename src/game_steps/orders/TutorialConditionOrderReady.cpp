#include "game_steps/orders/TutorialConditionOrderReady.h"

#include "engine/object/Fields.h"
#include "game_economy/board/EntityBoard.h"

FIELDS(TutorialConditionOrderReady)
CONSTANTS(TutorialConditionOrderReady, Name)

void TutorialConditionOrderReady::Begin() {
    target = GetTarget<EntityBoard>();
    if (!target || (target->GotRewards() && target->IsAvailable())) Complete();
    else target->OnAvailable.Add<&TutorialConditionOrderReady::OnAvailable>(this);
}

void TutorialConditionOrderReady::End() {
    if (target) target->OnAvailable.Remove<&TutorialConditionOrderReady::OnAvailable>(this);
}

void TutorialConditionOrderReady::OnAvailable() {
    if (IsPlaying() && target && target->GotRewards()) Complete();
}
