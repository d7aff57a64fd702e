/*
 * Draws a random number between two ends, and reads them as a Vector2: x is Left, y is Right.
 */
#include "core/collections/FloatPair.h"

#include "engine/object/Codec.h"
#include "engine/system/Random.h"

float FloatPair::GetRandom() const { return Random::Range(Left, Right); }

void FloatPair::ReadData(const JsonValue& json, DataReader& reader) {
    Vector2 ends(Left, Right);
    ReadInto(ends, json, reader);
    *this = {ends.x, ends.y};
}
