/*
 * Merges the flags into one set of queue conditions, waits in the queue for it, and tests it again
 * before completing. If the test fails by then, it goes back into the queue after a delay.
 */
#include "game_steps/taps/TutorialConditionNoWindows.h"

#include "engine/object/Fields.h"

FIELDS(TutorialConditionNoWindows, IgnoreDrag, IgnoreRestrictions, IgnoreWindows)
CONSTANTS(TutorialConditionNoWindows, Name)

void TutorialConditionNoWindows::Begin() {
    // Starts from nothing, so no condition remains from an earlier Begin.
    mergedCondition = {};
    if (!IgnoreDrag) mergedCondition |= QueueConditions::NoDragging;
    if (!IgnoreWindows) mergedCondition |= QueueConditions::Windows;
    if (!IgnoreRestrictions) mergedCondition |= QueueConditions::UIClickable;
    CheckInQueue();
}

void TutorialConditionNoWindows::CheckInQueue() {
    ExQueueConditions::CallInQueue({&ThisTurn(), [this] { Check(); }}, mergedCondition);
}

// What the queue released before this may have opened a window.
void TutorialConditionNoWindows::Check() {
    if (ExQueueConditions::CheckQueueValid(mergedCondition)) Complete();
    else Delay::Call({&ThisTurn(), [this] { CheckInQueue(); }});
}
