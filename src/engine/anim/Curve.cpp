/*
 * Evaluates keyed curves and reads them from data. Evaluate finds the two keys around a time and
 * blends them in the way the later key names. ReadData handles the short forms and leaves the list
 * to ReadKeys, which keeps the keys sorted by time, as the search in Evaluate needs.
 */
#include "engine/anim/Curve.h"

#include "engine/object/Codec.h"

namespace Engine {

namespace {

template <class Value> Value Everywhere(float amount) {
    if constexpr (std::is_same_v<Value, Color>) return Color(Vector4(amount));
    else return Value(amount);
}

// The smooth step from value to value is flat at both ends; the bulge is zero there and adds the
// slopes. Between two zeros one second apart, an outgoing slope of 1 and an incoming one of 0 give
// 0.125 halfway.
template <class Key> auto Hermite(const Key& from, const Key& to, float t) {
    float rest = 1 - t;
    float bulge = (to.time - from.time) * t * rest * (from.outTangent * rest - to.inTangent * t);
    return LerpUnclamped(from.value, to.value, t * t * (3 - 2 * t)) + Everywhere<decltype(Key::value)>(bulge);
}

template <class Key> void ReadApproach(Key& key, const JsonArray& parts, DataReader& reader) {
    using Approach = decltype(key.approach);
    if (parts[2].IsNumber()) {
        key.approach = Approach::Tangents;
        ReadInto(key.inTangent, parts[2], reader);
        // With a single slope the last part is also parts[2], so it serves for both sides.
        ReadInto(key.outTangent, parts[parts.Count() - 1], reader);
    } else if (parts[2].AsText() == "step") {
        key.approach = Approach::Step;
    } else if (!parts[2].IsNull()) {
        key.approach = Approach::Eased;
        ReadInto(key.ease, parts[2], reader);
    }
}

}

template <class Value> CurveOf<Value> CurveOf<Value>::Constant(Value value) {
    return CurveOf(std::vector<Key>{{.value = value}});
}

template <class Value> CurveOf<Value> CurveOf<Value>::Between(Value from, Value to, EaseType ease) {
    return CurveOf(
        std::vector<Key>{{.value = from}, {.time = 1, .value = to, .approach = Approach::Eased, .ease = ease}});
}

template <class Value> Value CurveOf<Value>::Evaluate(float time) const {
    if (keys.empty()) return Value{};
    // Finds the first key later than `time`. A key exactly at `time` thus becomes `from`, so a
    // step shows its new value at once, and the division below never meets two equal times.
    auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return next->value;
    const Key& from = next[-1];
    if (next == keys.end() || next->approach == Approach::Step) return from.value;
    float t = (time - from.time) / (next->time - from.time);
    return next->approach == Approach::Eased ? Ease(next->ease, from.value, next->value, t) : Hermite(from, *next, t);
}

template <class Value> void CurveOf<Value>::ReadData(const JsonValue& json, DataReader& reader) {
    if constexpr (std::is_same_v<Value, float>) {
        if (auto ease = FromText<EaseType>(json.AsText()); ease && json.IsText()) {
            *this = Between(0, 1, *ease);
            return;
        }
    }
    ReadKeys(json, reader, EaseType::Linear,
             [&](Key& key, const JsonValue& value) { ReadInto(key.value, value, reader); });
}

template <class Value>
void CurveOf<Value>::ReadKeys(const JsonValue& json, DataReader& reader, EaseType ease,
                              const std::function<void(Key&, const JsonValue&)>& readValue) {
    keys.clear();
    JsonArray list = json.AsArray();
    // A list that begins with a number is one value, such as the parts of a colour, and becomes a
    // constant with a single key.
    if (!json.IsArray() || list[0].IsNumber()) return readValue(keys.emplace_back(), json);
    for (const JsonValue& entry : list) {
        JsonArray parts = entry.AsArray();
        if (!reader.Expect(parts.Count() >= 2 && parts.Count() <= 4, entry, "a key, as [time, value]")) continue;
        Key key{.approach = Approach::Eased, .ease = ease};
        ReadInto(key.time, parts[0], reader);
        ReadApproach(key, parts, reader);
        readValue(key, parts[1]);
        // Equal times are allowed and make a jump; a key that goes back in time is left out.
        if (reader.Expect(keys.empty() || key.time >= keys.back().time, entry, "keys in the order of their times"))
            keys.push_back(key);
    }
}

// The bodies are in this file, so a further value type needs a line here.
template class CurveOf<float>;
template class CurveOf<Color>;
template class CurveOf<Vector4>;

}
