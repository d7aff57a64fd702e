#include "game_steps/taps/TutorialConditionNoWindows.h"

#include "camera/ExShow.h"
#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"
#include "ui/drops/AttractedParticles.h"

FIELDS(TutorialConditionNoWindows, IgnoreDrag, IgnoreRestrictions, IgnoreWindows, IgnoreShow, IgnoreLessons)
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

// Of these the queue knows nothing.
bool TutorialConditionNoWindows::IsLookedAway() {
    auto isOther = [&](const Tutorial* lesson) { return lesson && lesson != Root() && !lesson->IsWeak(); };
    return (!IgnoreDrag && Input::PointerHeld()) ||
           (!IgnoreShow && (ExShow::IsOn() || AttractedParticles::TotalParticles() > 0)) ||
           (!IgnoreLessons && std::ranges::any_of(Tutorials::ActiveTutorials(), isOther));
}

// What the queue released before this may have opened a window.
void TutorialConditionNoWindows::Check() {
    constexpr float untilNextLook = 0.25f;
    if (IsLookedAway()) Delay::CallIn({&ThisTurn(), [this] { CheckInQueue(); }}, untilNextLook);
    else if (ExQueueConditions::CheckQueueValid(mergedCondition)) Complete();
    else Delay::Call({&ThisTurn(), [this] { CheckInQueue(); }});
}
