/*
 * Scales the time of all recipes in the owner's queue in place, and divides by the same multiplier
 * when switched off.
 */
#include "economy/upgrades/UpgradeMultiplyRecipeTime.h"

#include "core/ExIcons.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/EntityBase.h"

FIELDS(UpgradeMultiplyRecipeTime, TimeMultiplier)

void UpgradeMultiplyRecipeTime::SetForJob(ComponentJobQueueData& jobs, bool isActive) {
    // Zero has no inverse, so such a multiplier is refused in both directions and nothing is taken
    // back that was never applied. Only activation logs it.
    if (TimeMultiplier <= 0) {
        if (isActive) Log::Error(Format("A time multiplier must be above 0, not {0}", TimeMultiplier), Owner());
        return;
    }
    // Rounding happens in each direction: 4 seconds at 0.3 become 1, and going back gives 3.
    float factor = isActive ? TimeMultiplier : 1 / TimeMultiplier;
    for (ItemCraftData* recipe : jobs.RecipeList) recipe->Time = RoundTo(float(recipe->Time) * factor);
}

UpgradeData::Description UpgradeMultiplyRecipeTime::GetDescription() const {
    Description description = UpgradeData::GetDescription();
    description.Subicons = {{ExIcons::GetSprite(Icons::time), MultiplierToText(TimeMultiplier)}};
    return description;
}
