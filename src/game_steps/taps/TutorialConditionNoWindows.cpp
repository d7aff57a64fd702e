#include "game_steps/taps/TutorialConditionNoWindows.h"

#include "camera/ExShow.h"
#include "engine/object/Fields.h"

FIELDS(TutorialConditionNoWindows, IgnoreDrag, IgnoreRestrictions, IgnoreWindows, IgnoreShow)
CONSTANTS(TutorialConditionNoWindows, Name)

void TutorialConditionNoWindows::Begin() {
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
    constexpr float untilNextLook = 0.25f;
    if (!IgnoreShow && ExShow::IsOn()) Delay::CallIn({&ThisTurn(), [this] { CheckInQueue(); }}, untilNextLook);
    else if (ExQueueConditions::CheckQueueValid(mergedCondition)) Complete();
    else Delay::Call({&ThisTurn(), [this] { CheckInQueue(); }});
}
