/*
 * Raises the yield of certain recipes while the upgrade is active, and describes the gain by
 * product.
 */
#include "economy/upgrades/UpgradeIncraseProduceCount.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/EntityBase.h"

FIELDS(UpgradeIncraseProduceCount, ProduceChanges)

void UpgradeIncraseProduceCount::SetForJob(ComponentJobQueueData& jobs, bool isActive) {
    // Each call shifts the recipe's own count, so every activation needs exactly one deactivation:
    // a yield of 2 with a change of 3 becomes 5, then 2 again. A product without a recipe in this
    // queue is logged and skipped.
    for (const Item& change : ProduceChanges | std::views::reverse) {
        if (const ItemCraftData* recipe = jobs.GetRecipe(change.Id()))
            recipe->Item.SetCount(recipe->Item.Count() + (isActive ? change.Count() : -change.Count()));
        else Log::Error(Format("Recipe for item {0} not found in {1}", change.Name(), Owner()->Name()));
    }
}

UpgradeData::Description UpgradeIncraseProduceCount::GetDescription() const {
    Description description = UpgradeData::GetDescription();
    description.Subicons = IconsOfChanges(ProduceChanges);
    description.hintSubIcon = true;
    return description;
}
