#pragma once

#include "economy/upgrades/UpgradeModifyValue.h"

// Multiplies the price of the owner's products.
class UpgradeRecipeIncome : public UpgradeModifyValue {
    OBJECT(UpgradeRecipeIncome, UpgradeModifyValue)
public:
    Description GetDescription() const override { return DescribeGainIn(Item::CoinID()); }

protected:
    Recalculator<double>& Values() const override;
};
