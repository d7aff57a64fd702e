/*
 * Tests an item kind's tags against a row's masks; an empty TagMask matches no kind.
 */
#include "state/items/ItemTagFilter.h"

#include "engine/object/Fields.h"
#include "state/items/ItemData.h"

FIELDS(ItemTagFilter, TagMask, TagMaskNegate)

bool ItemTagFilter::Matches(const ItemData* kind) const {
    return kind && kind->TagMask.Matches(TagMask, TagMaskNegate);
}
