/*
 * Drives one track's clips through their phases. Advance moves each input to the time and calls
 * its behaviour, then hands all inputs to the mixer. The playing list holds the behaviours that
 * had OnPlay but not yet OnPause, so Pause, reached from a clip's end or from Stop, doesn't call
 * OnPause twice for one OnPlay.
 */
#include "engine/anim/TrackPlayback.h"

#include "engine/system/Math.h"

namespace Engine {

namespace {

// Clips from 0 to 3 and 2 to 5 overlap by 1, which replaces the earlier fadeOut and the later
// fadeIn. A clip that ends before the earlier one does leaves both fades alone.
void FadeOver(TimelineInput& earlier, TimelineInput& later) {
    if (later.clip->End() < earlier.clip->End()) return;
    float overlap = earlier.clip->End() - later.clip->Start();
    if (overlap > 0) earlier.fadeOut = later.fadeIn = overlap;
}

void MoveTo(TimelineInput& input, float time, bool isLastFrame) {
    using enum TimelineInput::Phase;
    const TimelineClip& clip = *input.clip;
    if (time < clip.Start()) return;
    bool ends = isLastFrame ? time > clip.End() : time >= clip.End();
    // A clip that starts and ends between two frames gets Passes, so its behaviour still has its
    // OnPlay, OnFrame and OnPause.
    if (input.phase == Waits) input.phase = ends ? Passes : Begins;
    else if (input.IsRunning()) input.phase = ends ? Ends : Runs;
    else input.phase = Over;
    input.timeBefore = std::exchange(input.time, time >= clip.End() ? clip.Length() : time - clip.Start());
}

}

TrackPlayback::TrackPlayback(const TimelineTrack& track, TimelinePlayer& player)
    : track(&track), mixer(track.CreateMixer(player)) {
    for (const auto& clip : track.Clips())
        inputs.push_back({clip.Get(), clip->CreateBehaviour(player), clip->FadeIn(), clip->FadeOut()});
    for (size_t i = 1; i < inputs.size(); ++i) FadeOver(inputs[i - 1], inputs[i]);
    playing.reserve(inputs.size());
}

void TrackPlayback::Advance(Object& target, float time, bool isLastFrame) {
    for (TimelineInput& input : inputs) {
        if (stopped || target.IsDestroyed()) return;
        MoveTo(input, time, isLastFrame);
        if (input.behaviour && (input.IsRunning() || input.EndsNow())) CallBehaviour(input, target);
    }
    if (mixer && !stopped && !target.IsDestroyed()) mixer->Mix(inputs, {target, time, 1});
}

void TrackPlayback::CallBehaviour(TimelineInput& input, Object& target) {
    TimelineBehaviour& behaviour = *input.behaviour;
    TimelineMoment moment{target, input.time + input.clip->ClipIn(), input.Fade()};
    if (input.BeginsNow()) {
        // Listed before the call, since OnPlay may stop the track, and Stop must then find this
        // behaviour to pause it.
        playing.push_back(&behaviour);
        behaviour.OnPlay(moment);
    }
    if (!stopped) behaviour.OnFrame(moment);
    if (input.EndsNow()) Pause(input);
}

void TrackPlayback::Pause(const TimelineInput& input) {
    if (std::erase(playing, input.behaviour.get())) input.behaviour->OnPause();
}

void TrackPlayback::Stop(Object* target, float time) {
    stopped = true;
    for (const TimelineInput& input : inputs) Pause(input);
    if (mixer && target) mixer->OnStop({*target, time, 1});
}

}
