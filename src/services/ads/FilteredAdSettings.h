#pragma once

#include "core/formulas/Expression.h"
#include "services/bank/PlayerValue.h"

// A row of an ad manager's settings that holds only for some players.
struct AdFilter {
    RECORD(AdFilter)

    SpendingType spendingMask{};
    StayingType stayingMask{};

    // To the local player.
    bool isApplicable() const;

    // The first row that applies, or null.
    template <class Row> static const Row* Find(const std::vector<Row>& rows) {
        auto row = std::ranges::find_if(rows, &AdFilter::isApplicable);
        return row == rows.end() ? nullptr : &*row;
    }
};

// Of rewarded videos.
struct FilteredAdSettings : AdFilter {
    RECORD(FilteredAdSettings, AdFilter)

    bool unlimited = false;
    Expression cooldownTimeExp, poolSizeExp;
};
