#pragma once

#include "engine/anim/Curve.h"
#include "engine/object/Type.h"
#include "engine/system/Json.h"

namespace Engine {

class SceneObject;

// The keys of one member. Numbers, vectors, colours and truth values all travel as four numbers.
struct ClipTrack {
    std::string path, member;
    int channel = -1;  // when it writes only one number of a vector or colour
    CurveOf<Vector4> curve;
    std::vector<JsonValue> assetNames;  // for a reference; the curve then holds places in this list
    JsonValue source;
    mutable bool missed = false;
};

// [time, "Function"] or [time, "Function", argument]; the time may be "end". The argument is a text, a number, a truth
// value, or an asset as { "Class": "name" }.
struct ClipEvent {
    static constexpr float AtEnd = std::numeric_limits<float>::max();

    void ReadData(const JsonValue& json, DataReader& reader);
    // Calls every component of the object that has the function.
    void SendTo(SceneObject& object) const;

    float time = 0;
    std::string function;
    CallArgument argument;
    mutable bool missed = false;
};

// Members over time, and functions to call on the way. Written in place, or named after a file of data/clips/:
//
//   { "loop": false, "ease": "easeInOutSine",
//     "tracks": { "scale":                 [[0, 0.8], [0.25, 1, "easeOutBack"]],
//                 "sails.rotation.z":      [[0, 0], [4, 360, "linear"]],
//                 "icon/Image.color.a":    [[0, 1], [0.2, 0]],
//                 "spark.active":          [[0, false], [0.1, true]] },
//     "events": [[0.1, "PlaySound", "pop"], ["end", "AnimatorFinish"]] }
//
// Paths are those of a template's "set", from the object that plays the clip; for keys see CurveOf. "ease" serves the
// keys that name none. Truth values and references jump. Without "length" it lasts to its last key or event.
class AnimationClip : public Object {
    OBJECT(AnimationClip, Object)
public:
    static Object* FindAsset(std::string_view name);

    float Length() const { return length; }
    bool IsLooping() const { return loop && length > 0; }
    const std::vector<ClipTrack>& Tracks() const { return parsedTracks; }

    // The place in the clip after so much playing.
    float TimeAt(double elapsed) const;
    // Adds the events after `from`, or with `includeFrom` at it too, up to and including `to`.
    void GatherEvents(double from, double to, bool includeFrom, std::vector<const ClipEvent*>& due) const;

    void OnLoaded() override;

private:
    float length = 0;
    bool loop = false;
    EaseType ease = EaseType::Linear;
    JsonObject tracks;
    std::vector<ClipEvent> events;

    std::vector<ClipTrack> parsedTracks;
};

}
