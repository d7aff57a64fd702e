#include "game_steps/trader/TutorialConditionTraderBought.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_economy/trader/EntityTrader.h"

FIELDS(TutorialConditionTraderBought)
CONSTANTS(TutorialConditionTraderBought, Name)

void TutorialConditionTraderBought::Begin() {
    target = GetTarget<EntityTrader>();
    if (target) target->OnBought.AddOnce<&TutorialConditionTraderBought::Complete>(this);
    else Log::Error("No Traders selected", this);
}

void TutorialConditionTraderBought::End() {
    if (target) target->OnBought.Remove<&TutorialConditionTraderBought::Complete>(this);
    target = nullptr;
}
