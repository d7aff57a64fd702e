/*
 * Reports eventName to the statistics as a StatEvent::EVENT and completes at once, without waiting
 * for any answer.
 */
#include "game_steps/control/TutorialActionSendStatisticEvent.h"

#include "engine/object/Fields.h"
#include "services/statistics/Statistics.h"

FIELDS(TutorialActionSendStatisticEvent, eventName)
CONSTANTS(TutorialActionSendStatisticEvent, Name)

void TutorialActionSendStatisticEvent::Begin() {
    Statistics::SetEvent(StatEvent::EVENT, eventName);
    Complete();
}
