/*
 * Tells which booster kinds a bank good grants, and whether the player has them already.
 */
#include "economy/boosters/ExVIP.h"

#include "economy/boosters/VIP.h"

std::vector<BoosterSettings*> ExVIP::GetBoosters(const VirtualGood& good) {
    std::vector<BoosterSettings*> kinds;
    // Without VIP the list stays empty, and so IsOwned answers false.
    if (const VIP* vip = VIP::Instance())
        for (BoosterSettings* kind : vip->Settings)
            if (kind->IsContainedInBundle(good)) kinds.push_back(kind);
    return kinds;
}

bool ExVIP::IsOwned(const VirtualGood& good) {
    const std::vector<BoosterSettings*> kinds = GetBoosters(good);
    // A good that grants no kind doesn't count as owned; one that can still raise a single kind
    // doesn't either.
    return !kinds.empty() &&
           std::ranges::none_of(kinds, [&](const BoosterSettings* kind) { return VIP::CanBeRaisedBy(*kind, good); });
}

bool ExVIP::GotBooster(const VirtualGood& good, BoosterType type) {
    const BoosterSettings* kind = VIP::GetSettings(type);
    return kind && kind->IsContainedInBundle(good);
}
