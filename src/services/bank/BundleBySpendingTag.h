#pragma once

#include "engine/object/Type.h"

enum class SpendingType;

// Which bundle a player is shown, by his spending segment.
struct BundleBySpendingTag {
    RECORD(BundleBySpendingTag)

    struct SpendingFilter {
        RECORD(SpendingFilter)
        std::vector<SpendingType> SpendingMask;
    };
    struct FilteredValue {
        RECORD(FilteredValue)
        SpendingFilter Filter;
        std::string Tag;
    };

    std::vector<FilteredValue> Values;

    // The tag of the first that names that very segment; empty when none does.
    std::string_view GetByItem(SpendingType segment) const;
    bool Contains(std::string_view tag) const;
};
