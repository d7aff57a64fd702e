/*
 * Names the fields of the order settings and of CurrencyReward for the FIELDS macro; their default
 * formulas stand in the header.
 */
#include "quests/orders/TaskCategorySettings.h"

#include "engine/object/Fields.h"

FIELDS(TaskCategorySettings::CurrencyReward, Type, PriceFormula, Visibility)
FIELDS(TaskCategorySettings, CurrencyRewards, TaskPrice, TaskSize, TaskPositionsMax, TaskItemCount, TaskPositionPrice,
       TaskWeightFormula, ItemDropProbability, RewardSize, RewardPositionsMax, RewardItemCount, RewardPositionPrice,
       RewardWeightFormula)
