/*
 * Points the inherited registration at the price multipliers, so Modify scales those instead.
 */
#include "economy/upgrades/UpgradeRecipeIncome.h"

#include "economy/pricing/GamePricing.h"
#include "engine/object/Fields.h"

FIELDS(UpgradeRecipeIncome)

Recalculator<double>& UpgradeRecipeIncome::Values() const { return GamePricing::PriceMultiplier; }
