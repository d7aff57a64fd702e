#pragma once

#include "engine/object/Type.h"
#include "state/items/ItemTags.h"

class ItemData;

// The base of authored rows that hold for the kinds with certain tags.
struct ItemTagFilter {
    RECORD(ItemTagFilter)

    // False for none.
    bool Matches(const ItemData* kind) const;

    ItemTags TagMask, TagMaskNegate;
};
