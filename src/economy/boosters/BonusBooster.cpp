/*
 * Raises the listed kinds by one level through VIP while the bonus is on, and notes in raised
 * which levels to take back.
 */
#include "economy/boosters/BonusBooster.h"

#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(BonusBooster, booster, boosters)

void BonusBooster::OnLoaded() {
    if (boosters.empty()) boosters = {booster};
}

bool BonusBooster::NoSelfActivation(BoosterType type) const {
    const BoosterSettings* kind = VIP::GetSettings(type);
    // A kind without settings lists nothing, so it passes.
    return !kind || !kind->Lists(*this);
}

void BonusBooster::OnActivate(const JsonObject&) {
    for (BoosterType type : boosters) {
        if (!NoSelfActivation(type)) {
            Log::Error(Format("Booster {0} tries to activate itself!", type), this);
            continue;
        }
        // A capped kind counts only what was bought, so there will be nothing to take back.
        if (const BoosterSettings* kind = VIP::GetSettings(type); kind && !kind->cappedLevel) raised.push_back(type);
        // raised is filled before this, so LevelsLentTo already counts the level while VIP adds
        // it.
        VIP::BoosterAddLevel(type);
    }
}

void BonusBooster::OnDeactivate() {
    // Emptied before the first call, so LevelsLentTo gives 0 meanwhile.
    for (BoosterType type : std::exchange(raised, {})) VIP::RemoveSubscribtionBonuses(type);
}
