#pragma once

#include "economy/upgrades/UpgradeModifyRecipe.h"

// The recipes of these products yield so many more.
class UpgradeIncraseProduceCount : public UpgradeModifyRecipe {
    OBJECT(UpgradeIncraseProduceCount, UpgradeModifyRecipe)
public:
    ItemList ProduceChanges;

    Description GetDescription() const override;

protected:
    void SetForJob(ComponentJobQueueData& jobs, bool isActive) override;
};
