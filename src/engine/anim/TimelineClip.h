#pragma once

#include "engine/object/Type.h"

namespace Engine {

class SceneObject;
class TimelinePlayer;

// Where a clip stands in this frame, and what its track is bound to.
struct TimelineMoment {
    Object& target;
    float time;  // from the clip's start, plus its clipIn
    float weight;

    // The bound object, or that of the bound component.
    SceneObject& TargetObject() const;
};

// What a clip does in one playing. One that lies between two frames still gets all three calls.
class TimelineBehaviour {
public:
    virtual ~TimelineBehaviour() = default;
    virtual void OnPlay(const TimelineMoment&) {}
    // Also in the frame of OnPlay, and a last time at the clip's very end.
    virtual void OnFrame(const TimelineMoment&) {}
    // The clip has ended, or the timeline was stopped inside it.
    virtual void OnPause() {}
};

// A stretch of a track, in seconds. Clips are shared: what changes while one plays belongs to its behaviour.
class TimelineClip : public Object {
    OBJECT(TimelineClip, Object)
public:
    float Start() const { return start; }
    float Length() const { return std::max(0.f, length ? *length : NaturalLength()); }
    float End() const { return start + Length(); }
    float ClipIn() const { return clipIn; }
    float FadeIn() const { return fadeIn; }
    float FadeOut() const { return fadeOut; }

    // None for a clip that only its track's mixer reads.
    virtual std::unique_ptr<TimelineBehaviour> CreateBehaviour(TimelinePlayer&) const { return nullptr; }

protected:
    // For a clip whose data names no length.
    virtual float NaturalLength() const { return 1; }

private:
    float start = 0;
    std::optional<float> length;
    float clipIn = 0;  // how much of its content's beginning is left out
    float fadeIn = 0, fadeOut = 0;
};

}
