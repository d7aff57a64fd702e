#pragma once

#include "core/formulas/Expression.h"
#include "quests/orders/QuestInfo.h"
#include "state/items/ItemData.h"

// The formulas of a folder of order kinds. Each sees some of these lists; a later value for a name wins:
//   group        the Arguments of the item's group
//   item         C the count held, l the kind's level, L the player's, P and E its final price and experience,
//                A the count that open orders ask for, RA its rarity
//   generation   the order kind's Arguments, the caller's, R a random number from 0 to 1 for the whole order, L
class TaskCategorySettings : public DatabaseSettings {
    OBJECT(TaskCategorySettings, DatabaseSettings)
public:
    struct CurrencyReward {
        RECORD(CurrencyReward)
        CurrencyReward() = default;
        CurrencyReward(const ItemData* type, std::string formula) : Type(type), PriceFormula(std::move(formula)) {}

        Ref<ItemData> Type;
        // What one task brings. Group, item with the task's count as C, generation.
        ExpressionSavedArgs PriceFormula = "P * C";
        QuestRewardVisibility Visibility = QuestRewardVisibility::Normal;
    };

    std::vector<CurrencyReward> CurrencyRewards;

    // Generation. The order's worth, PF below; the budgets for the groups' sizes; the most positions.
    ExpressionSavedArgs TaskPrice = "50 + 25*(R*3+L^1.3)";
    ExpressionSavedArgs TaskSize = "3 + 0.5*(L^0.5)", RewardSize = "2 + R * 2";
    ExpressionSavedArgs TaskPositionsMax = "4", RewardPositionsMax = "1";
    // Group, item, generation, and PF, S the group's size, SF that of all positions, P the position's price.
    // A task's also has r, a random number of its own.
    ExpressionSavedArgs TaskItemCount = "PF * S / (SF * P)", RewardItemCount = "1";
    // Item. Without one, the basic price.
    ExpressionSavedArgs TaskPositionPrice, RewardPositionPrice;
    // Group, item, W the group's weight, generation. Without one, W.
    ExpressionSavedArgs TaskWeightFormula, RewardWeightFormula;
    // The chance of reward items. Generation, and P the coins that are rewarded, PF.
    ExpressionSavedArgs ItemDropProbability = "0.25 + R*0.25";
};
