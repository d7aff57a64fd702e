#pragma once

#include "economy/upgrades/UpgradeData.h"

// The base of upgrades that change the owner's own recipes, and so its later jobs.
class UpgradeModifyRecipe : public UpgradeData {
    OBJECT(UpgradeModifyRecipe, UpgradeData)
protected:
    // Makes the change, or takes it back.
    virtual void SetForJob(ComponentJobQueueData& jobs, bool isActive) = 0;

private:
    void OnActivated() override { Apply(); }
    void OnDeactivated() override { Apply(); }
    void Apply();
};
