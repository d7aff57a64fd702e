#pragma once

#include "engine/anim/Pose.h"

namespace Engine {

// A clip on its way.
struct ClipPlayback {
    float Length() const { return clip ? clip->Length() : 0; }
    // The whole part counts the rounds; it goes on growing after a clip that doesn't loop has ended.
    float NormalizedTime() const { return Length() > 0 ? float(elapsed / Length()) : 1; }
    bool HasEnded() const { return !(clip && clip->IsLooping()) && !fresh && elapsed >= Length(); }

    Ref<const AnimationClip> clip;
    int state = 0;  // what its player knows it by
    double elapsed = 0;
    float speed = 1, weight = 1;
    bool fresh = true;  // the events at its first moment are still to come
};

// Events wait here until the pose stands, since a receiver may do anything to the player and its object.
class ClipEventQueue {
public:
    void Gather(const AnimationClip& clip, double from, double to, bool includeFrom) {
        clip.GatherEvents(from, to, includeFrom, due);
    }
    void SendTo(SceneObject& object);

private:
    std::vector<const ClipEvent*> due;
    size_t sent = 0;
};

// The clip that leads, and the earlier ones that still fade out under it.
class ClipMixer {
public:
    void Start(ClipPlayback playback, float fadeSeconds);
    void Clear() { playbacks.clear(); }

    bool IsEmpty() const { return playbacks.empty(); }
    bool IsFading() const { return playbacks.size() > 1; }
    ClipPlayback& Leading() { return playbacks.back(); }
    // The leading one last.
    std::span<ClipPlayback> All() { return playbacks; }
    std::span<const ClipPlayback> All() const { return playbacks; }

    void Advance(float seconds, ClipEventQueue& events);
    void AddAsLayer(Pose& pose, SceneObject& root) const;

private:
    void Fade(float seconds);

    std::vector<ClipPlayback> playbacks;
    float fadeLeft = 0;
};

}
