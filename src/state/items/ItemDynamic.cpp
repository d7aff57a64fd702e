/*
 * Turns authored kinds with formula counts into new stacks, evaluating them all with the same
 * arguments.
 */
#include "state/items/ItemDynamic.h"

#include "engine/object/Fields.h"
#include "state/items/ItemData.h"

FIELDS(ItemDynamic, item, count)

ItemData* ItemDynamic::Data() const { return item; }

ItemList ItemDynamic::AsItems(const std::vector<ItemDynamic>& items, Expression::Args args) {
    ItemList stacks;
    // An entry without a kind still gets a stack, so indexes match.
    for (const ItemDynamic& dynamic : items) stacks.push_back(dynamic.AsItem(args));
    return stacks;
}
