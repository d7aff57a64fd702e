#pragma once

#include "engine/anim/Easing.h"
#include "engine/system/Math.h"

namespace Engine {

class DataReader;
class JsonValue;

// A value over time; before the first key and after the last it stands still. Data writes one value for a constant,
// or keys in the order of their times, each saying how it is reached from the one before:
//
//   [time, value]                     in a straight line
//   [time, value, "easeOutBack"]      eased
//   [time, value, "step"]             by a jump at its time
//   [time, value, slope]              on a smooth curve that has this slope here; or with two: in, out
//
// A Curve may also be the name of an easing, which leads from (0, 0) to (1, 1).
template <class Value> class CurveOf {
public:
    enum class Approach : uint8_t { Tangents, Eased, Step };
    struct Key {
        float time = 0;
        Value value{};
        float inTangent = 0, outTangent = 0;
        Approach approach = Approach::Tangents;
        EaseType ease = EaseType::Linear;
    };

    CurveOf() = default;
    explicit CurveOf(std::vector<Key> keys) : keys(std::move(keys)) {}
    static CurveOf Constant(Value value);
    // Over the times 0 to 1.
    static CurveOf Between(Value from, Value to, EaseType ease = EaseType::Linear);

    // Without keys it is Value{}.
    Value Evaluate(float time) const;
    const std::vector<Key>& Keys() const { return keys; }
    bool IsEmpty() const { return keys.empty(); }
    float EndTime() const { return keys.empty() ? 0 : keys.back().time; }

    void ReadData(const JsonValue& json, DataReader& reader);
    // For values that are written in a way of their own. Keys that name no approach are eased as given.
    void ReadKeys(const JsonValue& json, DataReader& reader, EaseType ease,
                  const std::function<void(Key&, const JsonValue&)>& readValue);

private:
    std::vector<Key> keys;
};

using Curve = CurveOf<float>;
using ColorCurve = CurveOf<Color>;

extern template class CurveOf<float>;
extern template class CurveOf<Color>;
extern template class CurveOf<Vector4>;

}
