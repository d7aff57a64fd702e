#pragma once

#include "economy/upgrades/UpgradeModifyValue.h"

// Multiplies the experience that the owner's products give.
class UpgradeRecipeExp : public UpgradeModifyValue {
    OBJECT(UpgradeRecipeExp, UpgradeModifyValue)
public:
    Description GetDescription() const override { return DescribeGainIn(Item::ExperienceID()); }

protected:
    Recalculator<double>& Values() const override;
};
