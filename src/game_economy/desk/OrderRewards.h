#pragma once

#include "quests/orders/QuestInfo.h"

// Its own new stacks: those of a premade order belong to the authored one, and would stay doubled for the whole run.
inline void DoubleRewards(QuestInfo& order) {
    for (QuestReward& reward : order.Rewards) {
        if (!reward) continue;
        reward = reward.Clone();
        reward.SetCount(reward.Count() * 2);
    }
}
