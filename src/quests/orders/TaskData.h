#pragma once

#include "quests/orders/PremadeQuest.h"
#include "quests/orders/TaskCategorySettings.h"
#include "quests/orders/WeightedList.h"

class Player;
class TaskDatabase;

// An order kind: it generates orders for the local player, by the formulas of its folder. Sources whose orders are to
// count as open ask the book, Tasks::AddQuest, which hands out the premade ones first.
class TaskData : public DatabaseEntryOf<TaskDatabase, TaskData, TaskCategorySettings> {
    OBJECT(TaskData, DatabaseEntry)
public:
    using Args = Expression::Args;
    using ArgList = std::vector<Expression::Arg>;
    using ArgLists = std::initializer_list<Args>;

    static void Install();

    WeightedList RequestList{true}, RewardList{false};
    // For all of its formulas.
    ArgList Arguments;
    // In the order in which they are offered.
    std::vector<PremadeQuest> PremadeQuests;

    // With a target the order asks for just that kind, and is none when the request list doesn't offer it now.
    // With separate tasks each has rewards of its own; see QuestInfo::Rewards.
    SharedOrder Generate(const ItemData* target, bool separateTasks, Args custom);
    SharedOrder Generate(const ItemData* target, Args custom = {}) { return Generate(target, false, custom); }
    SharedOrder Generate(Args custom = {}) { return Generate(nullptr, false, custom); }
    // One generation with separate tasks, as an order for each.
    std::vector<SharedOrder> GenerateMulti(const ItemData* target = nullptr, Args custom = {});

    // Under an ID that none of its premade orders has; it is not listed yet.
    PremadeQuest NewPremade();

    // The local player's.
    static int ReferenceLevel();
    // The item arguments; see TaskCategorySettings. Of a stack, C is its count.
    static ArgList GetItemInfo(const ItemData& kind);
    static ArgList GetItemInfo(const Item& stack);
    // Subscribers may change them, and add others.
    static inline Event<const ItemData&, ArgList&> ProcessArguments;

    // With the arguments of the group, if there is one, then of the item, then the further ones.
    static double CalculateForItem(const Expression& formula, const Item& stack, const WeightedItems* group,
                                   ArgLists further);
    static double CalculateForItem(const Expression& formula, const ItemData& kind, const WeightedItems* group,
                                   ArgLists further);
    static double Calculate(const Expression& formula, const WeightedItems* group, ArgLists further);
    static double Calculate(const Expression& formula, ArgLists lists) { return formula.EvaluateLists(lists); }

    static double CalculateWeightWithArguments(const Expression& formula, const ItemData& kind,
                                               const WeightedItems& group, Args custom);
    // Kept by formula and kind, whatever the group, until that kind's count changes or a profile is loaded.
    static double CalculateWeight(const Expression& formula, const ItemData& kind, const WeightedItems& group);

    void OnLoaded() override;

private:
    static void ForgetWeightsOf(Player&, int kindId, double);
    static void ForgetProfile(Player&, bool);

    static inline std::map<const Expression*, std::map<int, double>> weightCaches;

    int premadeQuestMaxID = -1;
};
