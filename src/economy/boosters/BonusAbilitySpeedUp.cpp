#include "economy/boosters/BonusAbilitySpeedUp.h"

#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "state/player/Player.h"

FIELDS(BonusAbilitySpeedUp)

bool BonusAbilitySpeedUp::Available() { return dateChanged && VIP::BoosterIsUnlocked(BoosterType::Subscribtion); }

void BonusAbilitySpeedUp::SetAvailable(bool value) {
    if (VIP::BoosterIsUnlocked(BoosterType::Subscribtion)) dateChanged = value;
}

void BonusAbilitySpeedUp::OnActivate(const JsonObject& data) {
    dateChanged = data.Get("dc", true) || Player::Current()->IsDateChanged();
}

JsonObject BonusAbilitySpeedUp::Serialize() {
    JsonObject saved{{"dc", dateChanged}};
    if (Player::Current()->IsDateChangedNow()) dateChanged = true;
    return saved;
}
