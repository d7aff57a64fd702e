#pragma once

#include "economy/upgrades/UpgradeModifyValue.h"

// Multiplies the price of the listed kinds, and then adds to it.
class UpgradeIncreasePrice : public UpgradeModifyValue {
    OBJECT(UpgradeIncreasePrice, UpgradeModifyValue)
public:
    std::vector<Ref<ItemData>> Items;
    float Add = 0;

    Description GetDescription() const override;

protected:
    Recalculator<double>& Values() const override;
    std::vector<int> ItemIds() const override;
    void Modify(double& value) const override { value = Add + value * Multiplier; }
};
