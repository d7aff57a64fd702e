#pragma once

#include "state/items/Item.h"

// Each crop grows only from itself: the player is warned before he gives away what his fields need.
namespace SeedReminder {

// He has that, and giving it away would leave hardly any of it, in store and on the fields. Only of seeds.
bool LeavesTooFew(const Item& given);
// A short word on that, or nothing.
std::string WarningBefore(const ItemList& given);

}
