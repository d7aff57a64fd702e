#pragma once

#include "economy/pricing/Recalculator.h"
#include "economy/upgrades/UpgradeData.h"

// The base of upgrades that change what item kinds are worth. That holds for all items of a kind, whoever made them.
class UpgradeModifyValue : public UpgradeData {
    OBJECT(UpgradeModifyValue, UpgradeData)
public:
    float Multiplier = 1;

protected:
    virtual Recalculator<double>& Values() const = 0;
    // The products of the owner's recipes.
    virtual std::vector<int> ItemIds() const;
    virtual void Modify(double& value) const { value *= Multiplier; }

    // The base description, with the percentage beside that currency.
    Description DescribeGainIn(int currencyId) const;

private:
    void OnActivated() override;
    void OnDeactivated() override;

    std::vector<int> registeredIds;
};
