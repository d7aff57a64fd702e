#pragma once

#include "core/time/DateTime.h"
#include "economy/boosters/BonusAbility.h"

// One free speed-up in each game day, for subscribers. The first production job that is sped up gets it.
class BonusAbilitySpeedUp : public BonusAbility {
    OBJECT(BonusAbilitySpeedUp, BonusAbility)
public:
    static bool Available();
    // It is available, and the player has the booster that brings it.
    static bool IsOffered();
    // Whoever spends it sets it false.
    static void SetAvailable(bool value);

    JsonObject Serialize() override;

protected:
    void OnActivate(const JsonObject& data) override;

private:
    static void ComeBack();

    static inline bool dateChanged = true;
    // The beginning of the game day for which it last came back.
    static inline DateTime cameBackFor;
};
