/*
 * Points the inherited registration at the experience multipliers, so Modify scales those.
 */
#include "economy/upgrades/UpgradeRecipeExp.h"

#include "economy/pricing/GamePricing.h"
#include "engine/object/Fields.h"

FIELDS(UpgradeRecipeExp)

Recalculator<double>& UpgradeRecipeExp::Values() const { return GamePricing::ExpMultiplier; }
