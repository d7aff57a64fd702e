/*
 * Creates recipes from a product and copies them deeply, so that changing one entity's recipe
 * leaves the others alone.
 */
#include "economy/production/ItemCraftData.h"

#include "engine/object/Fields.h"
#include "state/items/ItemData.h"

FIELDS(ItemCraftData, Item, Components, Time, Level)

ItemCraftData::ItemCraftData(const ::Item& product) : Item(product.Id(), product.Count()) {
    // A product of an unknown kind keeps the default level of 1.
    if (const ItemData* kind = product.Data()) Level = kind->Level;
}

void ItemCraftData::CopyFrom(const ItemCraftData& other) {
    if (&other == this) return;
    Item = other.Item.Clone();
    Components = ::Item::Clones(other.Components);
    Time = other.Time;
    Level = other.Level;
}
