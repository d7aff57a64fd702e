#pragma once

#include "core/formulas/Expression.h"
#include "state/items/Item.h"

// An authored kind whose count is a formula: { "item": "coins", "count": "10 * L" }.
struct ItemDynamic {
    RECORD(ItemDynamic)

    ItemData* Data() const;
    // A whole number.
    double GetCount(Expression::Args args = {}) const { return std::nearbyint(count.Evaluate(args)); }
    Item AsItem(Expression::Args args = {}) const { return Item(Data(), GetCount(args)); }
    static ItemList AsItems(const std::vector<ItemDynamic>& items, Expression::Args args = {});

    Ref<ItemData> item;
    Expression count = "1";
};
