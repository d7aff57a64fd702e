/*
 * Holds a booster kind's level and passes its changes on to the bonuses it lists, and tells which
 * bundles contain the kind.
 */
#include "economy/boosters/BoosterSettings.h"

#include "core/collections/ExList.h"
#include "core/language/Language.h"
#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "services/bank/VirtualGood.h"

FIELDS(BoosterSettings, BoosterType, Icon, cappedLevel, containedInBundles, Bonuses)

void BoosterSettings::OnLoaded() { std::erase(Bonuses, nullptr); }

std::string BoosterSettings::Description() const {
    return Language::Get(Format(VIP::Instance()->TagFormat, BoosterType));
}

bool BoosterSettings::IsContainedInBundle(std::string_view tag) const {
    return ExList::Contains(containedInBundles, tag);
}

bool BoosterSettings::IsContainedInBundle(const VirtualGood& good) const { return IsContainedInBundle(good.Tag); }
bool BoosterSettings::Lists(const BoosterBonus& bonus) const { return ExList::Contains(Bonuses, &bonus); }

void BoosterSettings::SetLevel(int value, bool silent) {
    // Set before the bonuses are called, since each sums up the levels of its kinds again.
    level = value;
    if (silent) return;
    for (BoosterBonus* bonus : Bonuses) bonus->Activate();
}

// Switches each bonus off outright, even one that another kind still raises; Activate would count
// that kind's level.
void BoosterSettings::Deactivate() {
    level = 0;
    for (BoosterBonus* bonus : Bonuses) bonus->Deactivate();
}
