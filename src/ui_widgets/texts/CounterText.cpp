/*
 * Runs a shown number to its target in a routine that adds a stride, writes the text and waits.
 * Each new run stops the one before, so two never write the same text.
 */
#include "ui_widgets/texts/CounterText.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/ui/Text.h"

FIELDS(CounterText, pattern, anim, text, step, time)

void CounterText::RunCounter(int from, int target) {
    if (!IsActiveAndEnabled()) return;
    StopAllRoutines();
    StartRoutine(Count(from, target));
}

void CounterText::RunCounter(int target) {
    if (!IsActiveAndEnabled()) return;
    StopAllRoutines();
    if (auto shown = ParseNumber<int>(text->GetText())) RunCounter(*shown, target);
    else Log::Error(Format("Can't count on from \"{0}\", which is no whole number", text->GetText()), this);
}

// Slow frames are made up for by longer strides, so the last one may pass the target for a moment.
Routine CounterText::Count(int64_t value, int64_t target) {
    SetArrived(false);
    const int64_t distance = std::abs(target - value), direction = value < target ? 1 : -1;
    // The time is shared out over the distance: 0.7 s for 70 makes 0.01 s for each. A distance or
    // time of 0 falls back to step.
    const double timeStep = distance != 0 && time != 0 ? time / double(distance) : step;
    for (double lastStep = Clock::Now(); (target - value) * direction > 0;) {
        const double elapsed = Clock::Now() - std::exchange(lastStep, Clock::Now());
        // A frame of 0.05 s at 0.01 s each adds 5. At least 1 is added, or the loop might not end.
        value += direction * std::max(RoundTo(elapsed / timeStep), 1);
        Show(value);
        co_await Seconds(timeStep);
    }
    // Corrects a last stride that went too far.
    Show(target);
    SetArrived(true);
}

void CounterText::Show(int64_t count) { text->SetText(Format(pattern, count)); }

void CounterText::SetArrived(bool arrived) {
    if (anim) anim->SetBool("play", arrived);
}
