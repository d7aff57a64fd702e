#pragma once

#include "engine/anim/TimelineTrack.h"

namespace Engine {

// One track on its way. A behaviour may have it stopped from inside Advance.
class TrackPlayback {
public:
    TrackPlayback(const TimelineTrack& track, TimelinePlayer& player);

    const TimelineTrack& Track() const { return *track; }
    // In the last frame, clips that reach the timeline's end still run, so that it is left as they show it.
    void Advance(Object& target, float time, bool isLastFrame);
    void Stop(Object* target, float time);

private:
    void CallBehaviour(TimelineInput& input, Object& target);
    void Pause(const TimelineInput& input);

    const TimelineTrack* track;
    std::vector<TimelineInput> inputs;
    std::unique_ptr<TimelineMixer> mixer;
    std::vector<TimelineBehaviour*> playing;
    bool stopped = false;
};

}
