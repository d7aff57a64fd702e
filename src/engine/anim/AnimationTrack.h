#pragma once

#include "engine/anim/TimelineTrack.h"

namespace Engine {

class AnimationClip;

class AnimationTrackClip : public TimelineClip {
    OBJECT(AnimationTrackClip, TimelineClip)
public:
    const AnimationClip* Animation() const;

private:
    float NaturalLength() const override;

    Ref<AnimationClip> clip;
};

// Plays animation clips, with their events, on its object's tree. Between them members stay as they were left.
class AnimationTrack : public TimelineTrack {
    OBJECT(AnimationTrack, TimelineTrack)
public:
    std::unique_ptr<TimelineMixer> CreateMixer(TimelinePlayer& player) const override;

private:
    const TypeInfo& ClipType() const override { return AnimationTrackClip::StaticType(); }
};

}
