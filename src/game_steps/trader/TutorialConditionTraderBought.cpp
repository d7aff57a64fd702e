/*
 * Subscribes Complete itself to the trader's purchase event, so the first purchase ends the step,
 * whatever was bought.
 */
#include "game_steps/trader/TutorialConditionTraderBought.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_economy/trader/EntityTrader.h"

FIELDS(TutorialConditionTraderBought)
CONSTANTS(TutorialConditionTraderBought, Name)

void TutorialConditionTraderBought::Begin() {
    if (auto* trader = GetTarget<EntityTrader>()) Listen<&Self::Complete>(trader->OnBought);
    else Log::Error("No Traders selected", this);
}
