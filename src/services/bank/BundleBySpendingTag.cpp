/*
 * Maps a spending segment to a bundle tag in authored order: where two filters name the same
 * segment, the earlier entry wins.
 */
#include "services/bank/BundleBySpendingTag.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "services/bank/PlayerValue.h"

FIELDS(BundleBySpendingTag::SpendingFilter, SpendingMask)
FIELDS(BundleBySpendingTag::FilteredValue, Filter, Tag)
FIELDS(BundleBySpendingTag, Values)

std::string_view BundleBySpendingTag::GetByItem(SpendingType segment) const {
    // The returned view points into the entry's Tag, so it must not outlive a change to Values.
    for (const FilteredValue& value : Values)
        if (ExList::Contains(value.Filter.SpendingMask, segment)) return value.Tag;
    return {};
}

bool BundleBySpendingTag::Contains(std::string_view tag) const {
    return std::ranges::find(Values, tag, &FilteredValue::Tag) != Values.end();
}
