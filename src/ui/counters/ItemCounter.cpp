/*
 * Matches items by id; with no item set, no id counts and the total is 0.
 */
#include "ui/counters/ItemCounter.h"

#include "engine/object/Fields.h"
#include "state/items/ItemData.h"
#include "state/items/PlayerItems.h"

FIELDS(ItemCounter, item)

bool ItemCounter::Counts(const PlayerItems&, int id) const { return item && item->id == id; }
double ItemCounter::Total(const PlayerItems& items) const { return item ? items.ItemCount(item->id) : 0; }
