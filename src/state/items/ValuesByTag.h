#pragma once

#include "core/collections/IntPair.h"
#include "state/items/ItemTagFilter.h"

// Values chosen by an item kind's tags. In data a list: [ { "TagMask": "Seed", "value": … } ].
template <class Row> class ValuesByTag {
public:
    using Value = decltype(Row::value);

    // Of the first row that matches.
    Value GetByItem(const ItemData* kind, Value fallback = {}) const {
        auto row = std::ranges::find_if(rows, [&](const Row& row) { return row.Matches(kind); });
        return row == rows.end() ? fallback : row->value;
    }

    void ReadData(const JsonValue& json, DataReader& reader);

private:
    std::vector<Row> rows;
};

struct RangeForTags : ItemTagFilter {
    RECORD(RangeForTags, ItemTagFilter)
    IntPair value;
};
using RangeByTag = ValuesByTag<RangeForTags>;

struct CountForTags : ItemTagFilter {
    RECORD(CountForTags, ItemTagFilter)
    int value = 0;
};
using CountByTag = ValuesByTag<CountForTags>;
