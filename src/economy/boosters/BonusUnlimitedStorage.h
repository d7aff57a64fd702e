/*
 * Makes one tagged storage unlimited while the bonus is on, and takes that back when it goes off.
 */
#pragma once

#include "economy/boosters/BonusAbility.h"

class BonusUnlimitedStorage : public BonusAbility {
    OBJECT(BonusUnlimitedStorage, BonusAbility)
protected:
    void OnActivate(const JsonObject&) override { SetUnlimited(true); }
    void OnDeactivate() override { SetUnlimited(false); }

private:
    void SetUnlimited(bool value) const;

    std::string StorageTag;
};
