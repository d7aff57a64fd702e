#pragma once

#include "economy/upgrades/UpgradeModifyRecipe.h"

// Times stay whole seconds, so switching it off may not give the former ones back. That happens only as its entity
// goes.
class UpgradeMultiplyRecipeTime : public UpgradeModifyRecipe {
    OBJECT(UpgradeMultiplyRecipeTime, UpgradeModifyRecipe)
public:
    float TimeMultiplier = 0.5f;

    Description GetDescription() const override;

protected:
    void SetForJob(ComponentJobQueueData& jobs, bool isActive) override;
};
