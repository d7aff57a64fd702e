#pragma once

#include "economy/boosters/BonusAbility.h"

// A percentage that grows with the level, for a feature to apply.
class DecorBonusAbility : public BonusAbility {
    OBJECT(DecorBonusAbility, BonusAbility)
public:
    // Of the kind's first such bonus; 0 when the kind isn't held, or has none.
    static float PercentOf(BoosterType type);
    // Less that percentage, cut to whole seconds.
    static int Shorten(int seconds, BoosterType type);

    float CurrentPercent() const { return PercentAt(Level()); }
    float SingleDecorPercent() const { return singleDecorPercent; }
    float MaxPercent() const { return maxPercent; }
    bool GrowsFrom(int fromLevel) const override { return PercentAt(fromLevel) < maxPercent; }

private:
    float PercentAt(int level) const { return std::min(maxPercent, singleDecorPercent * float(level)); }

    float singleDecorPercent = 0, maxPercent = 0;
};
