#pragma once

#include "engine/anim/AnimationClip.h"

namespace Engine {

// The first value, which also tells the type: false, 0, 0.0; or "trigger".
struct AnimatorParameter {
    enum class Type { Float, Int, Bool, Trigger };

    std::string name;
    int32_t nameHash = 0;
    Type type = Type::Float;
    float initial = 0;
};

// The name of a clip, null for a state that shows nothing, or these members.
struct AnimatorState {
    RECORD(AnimatorState)
    Ref<AnimationClip> clip;
    float speed = 1;
    std::string speedBy;  // a parameter that multiplies the speed
    std::string timeBy;   // a parameter from 0 to 1 that stands in for the clock
    std::string next;     // the state that follows when the clip has played once

    std::string name;
    int32_t nameHash = 0;
    int speedParameter = -1, timeParameter = -1;
};

struct AnimatorCondition {
    enum class Test { Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual };
    bool Holds(float value) const;

    int parameter = 0;
    Test test = Test::NotEqual;
    float operand = 0;
};

// With neither "when" nor "at" it is taken when the clip has played once.
struct AnimatorTransition {
    RECORD(AnimatorTransition)
    std::string from;  // none: from any state; into the same one only by a trigger
    std::string to;
    std::string when;         // "hit", "!on", "stage >= 0.5", joined by "&"
    std::optional<float> at;  // not before this normalised time; in a loop, at that point of every round
    float fade = 0;           // seconds

    int fromState = -1, toState = -1;
    std::vector<AnimatorCondition> conditions;
    bool hasTrigger = false;
};

struct AnimatorLayer {
    // -1 when there is none.
    int FindState(int32_t nameHash) const;

    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> transitions;
};

// States and the ways between them. Written in place, or named after a file of data/animators/:
//
//   { "parameters": { "on": false, "hit": "trigger" },
//     "states": { "idle": "mill/Idle", "work": { "clip": "mill/Work", "speed": 2 },
//                 "shake": { "clip": { "tracks": … }, "next": "idle" } },
//     "transitions": [ { "from": "idle", "to": "work", "when": "on", "fade": 0.2 }, { "to": "shake", "when": "hit" } ],
//     "layers": [ { "states": …, "transitions": … } ] }
//
// A layer begins in its first state and takes the first transition that holds. "layers" lie over the base layer.
class AnimatorController : public Object {
    OBJECT(AnimatorController, Object)
public:
    static Object* FindAsset(std::string_view name);

    const std::vector<AnimatorParameter>& Parameters() const { return parsedParameters; }
    const std::vector<AnimatorLayer>& Layers() const { return parsedLayers; }
    // -1 when there is none.
    int FindParameter(int32_t nameHash) const;
    // True once for each name, however many animators share the controller.
    bool IsFirstMiss(int32_t nameHash) const { return missed.insert(nameHash).second; }

    void OnLoaded() override;

private:
    JsonObject parameters, states;
    JsonValue transitions;
    std::vector<JsonObject> layers;

    std::vector<AnimatorParameter> parsedParameters;
    std::vector<AnimatorLayer> parsedLayers;
    mutable std::set<int32_t> missed;
};

}
