/*
 * Compares a count with a value by an operator that is picked as data.
 */
#pragma once

#include "engine/object/Enum.h"

enum class Comparison : uint8_t { Less, More, Equal, LessEqual, MoreEqual };
ENUM(Comparison, Less, More, Equal, LessEqual, MoreEqual)

constexpr bool Holds(int64_t count, Comparison comparison, int64_t value) {
    switch (comparison) {
    case Comparison::Less: return count < value;
    case Comparison::More: return count > value;
    case Comparison::Equal: return count == value;
    case Comparison::LessEqual: return count <= value;
    case Comparison::MoreEqual: return count >= value;
    }
    /* Reached by a number outside the enum, as from a cast; such a condition doesn't hold. */
    return false;
}
