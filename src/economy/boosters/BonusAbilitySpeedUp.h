#pragma once

#include "economy/boosters/BonusAbility.h"

// One free speed-up in each game day, for subscribers.
class BonusAbilitySpeedUp : public BonusAbility {
    OBJECT(BonusAbilitySpeedUp, BonusAbility)
public:
    static bool Available();
    // Whoever spends it sets it false.
    static void SetAvailable(bool value);

    JsonObject Serialize() override;

protected:
    void OnActivate(const JsonObject& data) override;

private:
    static inline bool dateChanged = true;
};
