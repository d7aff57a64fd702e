#pragma once

#include "economy/upgrades/UpgradeModifyRecipe.h"

class ItemCraftData;

// Changes what recipes consume: { "RecipeForItem": "bread", "RecipeDelta": { "wheat": -1, "milk": 1 } }.
class UpgradeModifyRecipeComponents : public UpgradeModifyRecipe {
    OBJECT(UpgradeModifyRecipeComponents, UpgradeModifyRecipe)
public:
    struct RecipeMod {
        RECORD(RecipeMod)
        Ref<ItemData> RecipeForItem;
        ItemList RecipeDelta;
    };

    std::vector<RecipeMod> mods;

    // Adds or subtracts the counts. A component appears when it gains, and goes when nothing is left of it.
    static void MergeRecipe(ItemCraftData& recipe, const ItemList& delta, bool isAdding);

    Description GetDescription() const override;

protected:
    void SetForJob(ComponentJobQueueData& jobs, bool isActive) override;
};
