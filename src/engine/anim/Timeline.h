#pragma once

#include "engine/anim/TimelineTrack.h"

namespace Engine {

// A cutscene. Written in place, or named after a file of data/timelines/:
//
//   { "tracks": [
//       { "is": "ActivationTrack", "target": "smoke", "clips": [{ "start": 1, "length": 2 }] },
//       { "is": "AnimationTrack", "target": "cart", "clips": [{ "clip": "cart/Arrive" }] },
//       { "is": "AnimatorTrack", "target": "farmer", "clips": [{ "start": 3, "state": "wave", "fadeIn": 0.2 }] } ] }
//
// Without "length" it lasts to the end of its last clip.
class Timeline : public Object {
    OBJECT(Timeline, Object)
public:
    static Object* FindAsset(std::string_view name);

    const std::vector<Owned<TimelineTrack>>& Tracks() const { return tracks; }
    float Length() const;

    void OnLoaded() override;

private:
    std::vector<Owned<TimelineTrack>> tracks;
    std::optional<float> length;
};

}
