#pragma once

#include "core/data/DataAssetInstance.h"
#include "economy/experience/LevelReward.h"
#include "economy/experience/LevelUpCondition.h"
#include "state/items/PlayerItems.h"

// The level table, which turns the local player's experience into levels. The experience that he holds is what he has
// gathered within his level: a level-up takes that level's need away. Without the settings file the table is empty.
class PlayerExperience : public DataAssetInstance<PlayerExperience> {
    OBJECT(PlayerExperience, Object)
public:
    using RewardType = LevelRewardType;
    using Reward = LevelReward;
    using RewardDynamic = LevelRewardDynamic;
    using Condition = LevelUpCondition;

    // The levels from one on up to the next block's. Its formulas know L, the level in question, and LL, how far that
    // lies above the block's first.
    struct LevelData {
        RECORD(LevelData)

        std::array<Expression::Arg, 2> GetExpressionArguments(int level) const;
        // What it takes to complete that level, and what that gives.
        double Experience(int level) const { return experienceExpression.Evaluate(GetExpressionArguments(level)); }
        std::vector<Reward> GetRewards(int level) const;

        int Level = 0;
        Expression experienceExpression = "L * 100";
        std::vector<RewardDynamic> RewardDynamicList;
        std::vector<Owned<Condition>> Conditions;
    };

    // Whether all conditions of the player's level are ready.
    static inline Event<bool> OnLevelUpConditionUpdated;

    // Lets the level follow the player's loads and gains.
    static void Install();

    static int Maxlevel() { return Table().maxLevel; }
    // The first block also serves the levels below it. None when the table is empty.
    static const LevelData* GetLevelData(int level);
    static double ExpAtLevel(int level);
    // Of the player's level; -1 when the table is empty.
    static double MaxExp();
    // From the beginning of the one level to the beginning of the other.
    static double ExpBetweenLevels(int from, int to);
    // For completing that level. New stacks, each of them a Reward.
    static ItemList RewardsAtLevel(int level);

    static std::span<const Owned<Condition>> CurrentLevelUpConditions();
    static std::vector<Reward> CurrentLevelUpRewards();
    static bool IsLevelUpAvailable();
    // As many levels as the experience pays for. The rewards are given at once, but shown only by ApplyRewardEffects.
    static bool TryIncreaseLevel();

    // The bar has come to that level, which may still be below the player's.
    static void LevelUpAnimationFinished(int level);
    // Shows the rewards given since the last call, as coming from that object.
    static void ApplyRewardEffects(SceneObject* source);

private:
    static PlayerExperience& Table();
    static void PlayerDeinit(Player& player, bool first);
    static void PlayerInit(Player& player, bool first);
    static void OnItemsModified(int id, double count, SceneObject* source);

    bool CompleteLevel(Player& player);
    void GiveRewards(PlayerItems& items);
    void InitConditions(int level);
    void DeinitConditions();
    void ConditionsUpdated();

    int maxLevel = 999;
    std::vector<LevelData> levels;  // ascending
    bool AutomaticLevelUp = true;
    bool ClearExtraExpOnLevelUp = false;

    // The block whose conditions are running; none while the player loads.
    const LevelData* currentLevelData = nullptr;
    PlayerItems::EffectStack lastRewardStack;
    bool isIncreasing = false;
};
