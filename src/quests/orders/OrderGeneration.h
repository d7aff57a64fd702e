/*
 * Holds the working state for making one order: references to the order kind and its settings, an
 * argument list and a price, which the private steps share. Since the kind and the settings are
 * held by reference, an object must not outlive them; TaskData::Generate makes a temporary and
 * runs it within one expression.
 */
#pragma once

#include "quests/orders/TaskData.h"

// The making of one order; see TaskData::Generate.
class OrderGeneration {
public:
    OrderGeneration(TaskData& kind, Expression::Args custom);
    SharedOrder Run(const ItemData* target, bool separateTasks);

private:
    // A position of the order.
    struct TempItem {
        TempItem(const WeightedItem& source, const TaskCategorySettings& settings);
        // The list is dereferenced without a test, so a position must come from a source that has
        // one.
        const WeightedItems& Group() const { return *Source.SourceList; }

        ::Item Item;
        WeightedItem Source;
        double CalculatedPriceTask, CalculatedPriceReward;
    };
    struct Choice {
        std::vector<TempItem> positions;
        float sizeTotal = 0;
    };
    using RewardGroup = std::vector<QuestReward>;

    Choice Draw(WeightedList::ParsedList line, float sizeBudget, int mostPositions) const;
    void SizeCounts(Choice& tasks) const;
    void EvaluateTaskCount(TempItem& position, float sizeTotal) const;
    double Count(const Expression& formula, const TempItem& position, float sizeTotal, double price,
                 Expression::Args more = {}) const;
    RewardGroup RewardsFor(std::span<const TempItem> positions) const;
    void AddRewardItems(RewardGroup& rewards) const;

    TaskData& kind;
    const TaskCategorySettings& settings;
    TaskData::ArgList arguments;
    double taskPrice = 0;
};
