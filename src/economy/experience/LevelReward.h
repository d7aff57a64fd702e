#pragma once

#include "state/items/ExtendedItem.h"
#include "state/items/ItemDynamic.h"

// How a reward is meant to be presented.
enum class LevelRewardType { Main, Secondary, Hidden, Highlight };
ENUM(LevelRewardType, Main, Secondary, Hidden, Highlight)

struct LevelRewardLook {
    LevelRewardType RewardType = LevelRewardType::Main;
};

class LevelReward : public ExtendedItem<LevelReward, LevelRewardLook> {
public:
    using ExtendedItem::ExtendedItem;
};

// { "item": "coins", "count": "25 * L", "RewardType": "Main" }
struct LevelRewardDynamic : ItemDynamic {
    RECORD(LevelRewardDynamic, ItemDynamic)

    LevelReward AsReward(Expression::Args args) const;

    LevelRewardType RewardType = LevelRewardType::Main;
};
