#pragma once

#include "engine/object/Type.h"

// In data [left, right].
struct FloatPair {
    float Left = 0, Right = 0;

    // Both ends included.
    float GetRandom() const;
    bool operator==(const FloatPair&) const = default;
    void ReadData(const JsonValue& json, DataReader& reader);
};
