/*
 * Sets the clock's target frame rate, either to the player's fixed choice or by touch. A press
 * stops the decay and goes to FPS_Max; a release starts a routine that waits, goes to FPS_Mid,
 * waits again and moves on to FPS_Min. DynamicFPSInit must come first, since the decay runs on its
 * host.
 */
#include "camera/FrameRatePolicy.h"

#include "camera/InputRestrictions.h"
#include "engine/scene/Component.h"
#include "engine/system/Clock.h"
#include "engine/system/Preferences.h"

static constexpr std::string_view PreferenceKey = "fps";

void FrameRatePolicy::DynamicFPSInit(Component& routineHost) {
    host = &routineHost;
    SetTargetFPS(Preferences::GetInt(PreferenceKey, targetFPS));
}

void FrameRatePolicy::SetTargetFPS(int value) {
    // Without a stored choice the start passes the default -1 again and ends here, writing
    // nothing.
    if (std::exchange(targetFPS, value) == value) return;
    Preferences::SetInt(PreferenceKey, value);
    decay.Stop();
    Clock::SetTargetFrameRate(IsFPSDynamic() ? FPS_Max : value);
}

void FrameRatePolicy::SetFPS(bool pressed) {
    if (!IsFPSDynamic()) return;
    if (pressed) SetFPSMax();
    else SetFPSMin();
}

void FrameRatePolicy::SetFPSMax() {
    decay.Stop();
    Clock::SetTargetFrameRate(FPS_Max);
}

void FrameRatePolicy::SetFPSMin() {
    if (!InputRestrictions::IsRestricted(InputRestrictions::Restrictions::UI))
        host->StartRoutine(decay, SetFPSRoutine());
}

Routine FrameRatePolicy::SetFPSRoutine() {
    constexpr float secondsAtMax = 2, secondsAtMid = 10, secondsToMin = 5;
    co_await Seconds(secondsAtMax);
    Clock::SetTargetFrameRate(FPS_Mid);
    co_await Seconds(secondsAtMid);

    auto from = float(Clock::TargetFrameRate());
    for (float progress = 0; progress < 1;) {
        // From 45 to an FPS_Min of 30, one second gives a progress of 0.2 and a rate of 42.
        Clock::SetTargetFrameRate(RoundTo(Lerp(from, float(FPS_Min), progress)));
        progress += Clock::Delta() / secondsToMin;
        co_await NextFrame();
    }
    Clock::SetTargetFrameRate(FPS_Min);
}
