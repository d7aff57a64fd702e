/*
 * Edits the component lists of the owner's recipes in place, and reverses the edit by merging the
 * same deltas with the opposite sign. SetForJob finds the recipe for each entry and leaves the
 * arithmetic to MergeRecipe, which needs no upgrade object. An entry whose recipe is missing is
 * logged and the others still go through.
 */
#include "economy/upgrades/UpgradeModifyRecipeComponents.h"

#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/EntityBase.h"
#include "state/items/ItemData.h"

FIELDS(UpgradeModifyRecipeComponents, mods)
FIELDS(UpgradeModifyRecipeComponents::RecipeMod, RecipeForItem, RecipeDelta)

void UpgradeModifyRecipeComponents::SetForJob(ComponentJobQueueData& jobs, bool isActive) {
    for (const RecipeMod& mod : mods | std::views::reverse) {
        int productId = mod.RecipeForItem ? mod.RecipeForItem->id : Item::NoKind;
        if (ItemCraftData* recipe = jobs.GetRecipe(productId)) MergeRecipe(*recipe, mod.RecipeDelta, isActive);
        else Log::Error(Format("There is no recipes for item {0} in {1}", productId, Owner()->LogName()));
    }
}

// With wheat 2 and a delta of wheat -1, milk 1, adding leaves wheat 1 and appends milk 1. Taking
// it back raises wheat to 2 again and brings milk to 0, which erases it.
void UpgradeModifyRecipeComponents::MergeRecipe(ItemCraftData& recipe, const ItemList& delta, bool isAdding) {
    ItemList& components = recipe.Components;
    for (const Item& change : delta) {
        double gain = isAdding ? change.Count() : -change.Count();
        if (auto component = std::ranges::find(components, change); component == components.end()) {
            // A loss for a component that isn't there is dropped, so no count below zero gets into
            // the recipe.
            if (gain > 0) components.emplace_back(change.Id(), gain);
        } else if (double left = component->Count() + gain; left > 0) {
            component->SetCount(left);
        } else {
            components.erase(component);
        }
    }
}

UpgradeData::Description UpgradeModifyRecipeComponents::GetDescription() const {
    Description description = UpgradeData::GetDescription();
    // The icons come from the first entry alone, and front() needs a list that isn't empty.
    if (mods.empty()) return description;
    description.Icon = IconOf(mods.front().RecipeForItem);
    description.Subicons = IconsOfChanges(mods.front().RecipeDelta);
    return description;
}
