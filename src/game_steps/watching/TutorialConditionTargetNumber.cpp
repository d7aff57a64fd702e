/*
 * Adds up the sizes of the chosen target lists once, at the start, and completes if the sum
 * compares with Value as CheckType asks.
 */
#include "game_steps/watching/TutorialConditionTargetNumber.h"

#include "engine/object/Fields.h"

FIELDS(TutorialConditionTargetNumber, CountTargets, CountUITargets, CheckType, Value)
CONSTANTS(TutorialConditionTargetNumber, Name)

void TutorialConditionTargetNumber::Begin() {
    const int64_t count = (CountTargets ? std::ssize(Targets()) : 0) + (CountUITargets ? std::ssize(UITargets()) : 0);
    if (Holds(count, CheckType, Value)) Complete();
}
