#pragma once

#include "engine/object/Type.h"
#include "state/items/Item.h"

// An authored kind and count. Each conversion makes a new stack, so nobody can change what is authored.
struct ItemLight {
    RECORD(ItemLight)

    // None without a kind.
    Item AsItem() const;
    operator Item() const { return AsItem(); }
    static ItemList AsItems(const std::vector<ItemLight>& items);

    Ref<ItemData> item;
    double count = 1;
};
