/*
 * Draws a random whole number from a range, and reads its ends as a Vector2Int: x is Left, y is
 * Right.
 */
#include "core/collections/IntPair.h"

#include "engine/object/Codec.h"
#include "engine/system/Random.h"

int IntPair::GetRandom() const { return Random::Range(Left, Right); }

void IntPair::ReadData(const JsonValue& json, DataReader& reader) {
    Vector2Int ends(Left, Right);
    ReadInto(ends, json, reader);
    *this = {ends.x, ends.y};
}
