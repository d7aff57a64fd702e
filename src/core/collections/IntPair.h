#pragma once

#include "engine/object/Type.h"

// In data [left, right].
struct IntPair {
    int Left = 0, Right = 0;

    // Without Right itself; Left when nothing lies between.
    int GetRandom() const;
    bool operator==(const IntPair&) const = default;
    void ReadData(const JsonValue& json, DataReader& reader);
};
