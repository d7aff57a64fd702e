#pragma once

#include "economy/boosters/BonusAbility.h"
#include "state/items/UpgradeableValue.h"

// Gives a storage another size, with its own steps and prices.
class BonusStorage : public BonusAbility {
    OBJECT(BonusStorage, BonusAbility)
public:
    // The room is there before the saved items come in.
    Order ActivationOrder() const override { return Order::PlayerData_BeforeDeserialize; }

protected:
    void OnActivate(const JsonObject&) override { Resize(&Size); }
    void OnDeactivate() override { Resize(nullptr); }

private:
    void Resize(const UpgradeableValue* definition) const;

    std::string StorageTag;
    UpgradeableValue Size;
};
