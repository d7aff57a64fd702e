/*
 * Turns an authored reward into a concrete one by evaluating its count with the given formula
 * arguments.
 */
#include "economy/experience/LevelReward.h"

#include "engine/object/Fields.h"

FIELDS(LevelRewardDynamic, RewardType)

LevelReward LevelRewardDynamic::AsReward(Expression::Args args) const {
    LevelReward reward(Data(), GetCount(args));
    reward->RewardType = RewardType;
    return reward;
}
