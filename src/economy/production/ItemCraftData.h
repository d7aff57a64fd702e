#pragma once

#include "engine/object/Type.h"
#include "state/items/Item.h"

// A recipe. Each entity has its own copies of its kind's, which its upgrades may change.
//
//     { "Item": "bread", "Components": { "wheat": 3, "milk": 1 }, "Time": 60, "Level": 2 }
class ItemCraftData : public Object {
    OBJECT(ItemCraftData, Object)
public:
    ItemCraftData() = default;
    // Both take the level from the product's kind. Of a bare kind it makes 0.
    explicit ItemCraftData(const ::Item& product);
    explicit ItemCraftData(const ItemData* kind) : ItemCraftData(::Item(kind, 0)) {}
    ItemCraftData(const ItemCraftData& other) : Object() { CopyFrom(other); }

    ::Item Item = ::Item(0, 1);  // what one job makes
    ItemList Components;         // what it consumes
    int Time = 0;                // in seconds; a negative one keeps the recipe out of the producer look-ups
    int Level = 1;               // of the player

    // With stacks of its own.
    void CopyFrom(const ItemCraftData& other);
};
