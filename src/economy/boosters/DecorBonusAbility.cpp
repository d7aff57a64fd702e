/*
 * Reads a kind's percentage from its bonus and shortens durations by it.
 */
#include "economy/boosters/DecorBonusAbility.h"

#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"

FIELDS(DecorBonusAbility, singleDecorPercent, maxPercent)

float DecorBonusAbility::PercentOf(BoosterType type) {
    const auto* bonus = VIP::GetBonusInfo<DecorBonusAbility>(type);
    return bonus && VIP::BoosterIsUnlocked(type) ? bonus->CurrentPercent() : 0;
}

int DecorBonusAbility::Shorten(int seconds, BoosterType type) {
    const float percent = PercentOf(type);
    // 100 seconds at 15 percent become 85; without a percentage the value skips the float, which
    // would round large ones.
    return percent > 0 ? int(float(seconds) - percent * float(seconds) / 100) : seconds;
}
