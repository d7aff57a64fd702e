#pragma once

// An entity's identity in its player's saves. Bit 0 marks one that is authored in the scene, the other bits are its
// number; 0 is no entity.
using EntityID = uint16_t;

namespace EntityIDs {

inline constexpr int MaxNumber = 32767;

constexpr EntityID Authored(int number) { return EntityID(number << 1 | 1); }
constexpr EntityID Built(int number) { return EntityID(number << 1); }
constexpr bool IsAuthored(EntityID id) { return id & 1; }
constexpr int Number(EntityID id) { return id >> 1; }

}
