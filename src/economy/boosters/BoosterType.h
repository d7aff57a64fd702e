/*
 * Numbers the booster kinds and gives their names and count. The values run without gaps from 0,
 * so they can serve as indexes; None stays outside at -1.
 */
#pragma once

#include "engine/object/Enum.h"

// Profiles hold the levels in this order.
enum class BoosterType : int32_t {
    None = -1,
    Multitool,
    Fertilizer,
    Subscribtion,  // everybody holds it
    DoubleBoardReward,
    UnlimitedStorage,
    UnlimitedSilos,
    FreeSeeds,
    ReduceRecipeTime,
    IncreaseBoardReward,
    ReduceAnimalTime,
    ReduceDeliveryTime,
    ReduceConstructionTime,
    ReducePlantsTime,
    // The count is taken from this last value: 13 + 1 = 14. A kind added behind it must move the
    // count along.
    FreeSpeedUp,
};
ENUM(BoosterType, None, Multitool, Fertilizer, Subscribtion, DoubleBoardReward, UnlimitedStorage, UnlimitedSilos,
     FreeSeeds, ReduceRecipeTime, IncreaseBoardReward, ReduceAnimalTime, ReduceDeliveryTime, ReduceConstructionTime,
     ReducePlantsTime, FreeSpeedUp)

inline constexpr size_t BoosterTypeCount = size_t(BoosterType::FreeSpeedUp) + 1;
