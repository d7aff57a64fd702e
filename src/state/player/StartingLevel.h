#pragma once

#include "engine/object/Event.h"
#include "state/items/DisplayType.h"

// For whoever develops the game: a new farm may begin at some level, with the means to try what that level opens.
namespace StartingLevel {

// Here a feature says what being at that level means for it: what is repaired, bought or done by then. Subscribe in
// the feature's Install. It is raised once, when the sections and the entities have been read and before
// Player::OnLoaded: the player has the level and his goods, and no lesson has begun. Change things as a save would have
// them, without effects: the entities may have no views yet. A Tutorial only needs its "level".
inline Event<int /*level*/> OnReached;

// Into the local player's storage, which is enlarged until it holds them.
void Give(int itemId, double count, DisplayType display = DisplayType::Hidden);
// Money, and some of all goods of the levels up to that one.
void GiveMeans(int level);

}
