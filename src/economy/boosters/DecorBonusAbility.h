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

    float CurrentPercent() const { return std::min(maxPercent, singleDecorPercent * float(Level())); }
    float SingleDecorPercent() const { return singleDecorPercent; }
    float MaxPercent() const { return maxPercent; }

private:
    float singleDecorPercent = 0, maxPercent = 0;
};
