#include "economy/boosters/BonusAbilitySpeedUp.h"

#include "core/time/Clocks.h"
#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "state/player/Player.h"

FIELDS(BonusAbilitySpeedUp)

bool BonusAbilitySpeedUp::Available() { return dateChanged && VIP::BoosterIsUnlocked(BoosterType::Subscribtion); }

bool BonusAbilitySpeedUp::IsOffered() { return Available() && VIP::BoosterIsUnlocked(BoosterType::FreeSpeedUp); }

void BonusAbilitySpeedUp::SetAvailable(bool value) {
    if (VIP::BoosterIsUnlocked(BoosterType::Subscribtion)) dateChanged = value;
}

// Saves during a visit leave the player's date as it was, and each of them finds it changed.
void BonusAbilitySpeedUp::ComeBack() {
    if (const DateTime today = Clocks::LastMark(Clocks::DateTimeNow()); std::exchange(cameBackFor, today) != today)
        dateChanged = true;
}

void BonusAbilitySpeedUp::OnActivate(const JsonObject& data) {
    dateChanged = data.Get("dc", true);
    cameBackFor = {};
    if (Player::Current()->IsDateChanged()) ComeBack();
}

JsonObject BonusAbilitySpeedUp::Serialize() {
    // First, since this save may be the last before the next load, which finds no new day then.
    if (Player::Current()->IsDateChangedNow()) ComeBack();
    return {{"dc", dateChanged}};
}
