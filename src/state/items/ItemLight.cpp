/*
 * Turns authored kinds and counts into new stacks.
 */
#include "state/items/ItemLight.h"

#include "engine/object/Fields.h"
#include "state/items/ItemData.h"

FIELDS(ItemLight, item, count)

Item ItemLight::AsItem() const { return item ? Item(item.Get(), count) : Item(); }

ItemList ItemLight::AsItems(const std::vector<ItemLight>& items) {
    ItemList stacks;
    // Entries without a kind are left out, so the result may be shorter.
    for (const ItemLight& light : items)
        if (light.item) stacks.push_back(light.AsItem());
    return stacks;
}
