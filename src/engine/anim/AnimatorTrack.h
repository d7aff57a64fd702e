#pragma once

#include "engine/anim/TimelineTrack.h"

namespace Engine {

class AnimatorTrackClip : public TimelineClip {
    OBJECT(AnimatorTrackClip, TimelineClip)
public:
    std::unique_ptr<TimelineBehaviour> CreateBehaviour(TimelinePlayer& player) const override;

private:
    std::string state;
};

// At the start of each clip, the first animator at or below its object fades to a state, over the clip's fadeIn.
class AnimatorTrack : public TimelineTrack {
    OBJECT(AnimatorTrack, TimelineTrack)
private:
    const TypeInfo& ClipType() const override { return AnimatorTrackClip::StaticType(); }
};

}
