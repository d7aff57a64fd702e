/*
 * Raises the metrics of the target pet, each type by its own rule: hunger by a number of food
 * items, warmth by one of each item, happiness by setting the level. Begin applies these in turn
 * and then has the pet check its reward, which must come last to see the final levels. LeftOne
 * makes each rule stop short.
 */
#include "game_steps/pets/TutorialActionCompleteTamagochiTasks.h"

#include "engine/object/Fields.h"
#include "side_features/pet/EntityTamagochi.h"

FIELDS(TutorialActionCompleteTamagochiTasks, mode)
CONSTANTS(TutorialActionCompleteTamagochiTasks, Name)

void TutorialActionCompleteTamagochiTasks::Begin() {
    if (auto* pet = GetTarget<EntityTamagochi>()) {
        for (MetricSettings* metric : pet->Metrics()) Meet(*metric);
        // Strokes that were not counted don't start its timer.
        pet->CheckReward();
    }
    Complete();
}

void TutorialActionCompleteTamagochiTasks::Meet(MetricSettings& metric) const {
    switch (metric.type) {
    case MetricSettings::Metric::Hunger: return Feed(metric);
    case MetricSettings::Metric::Warmth: return Warm(metric);
    case MetricSettings::Metric::Happiness: return Stroke(metric);
    }
}

void TutorialActionCompleteTamagochiTasks::Feed(MetricSettings& metric) const {
    if (metric.items.empty() || metric.items.front().meterPerItem <= 0) return;
    const auto& food = metric.items.front();
    // The cast keeps the fraction for ceil. With 70 missing and 20 per item, 3.5 becomes 4 items,
    // or 3 with LeftOne.
    const double missing = std::ceil(double(metric.max - metric.Current()) / food.meterPerItem);
    metric.Add(Item(food.ItemId(), missing - (mode == CompletingTasksMode::LeftOne)));
}

void TutorialActionCompleteTamagochiTasks::Warm(MetricSettings& metric) const {
    const size_t left = mode == CompletingTasksMode::LeftOne;
    // With three items, i takes the values 2, 1, 0, or just 2, 1 with LeftOne, which leaves out
    // the first item. An empty list ends the loop at once.
    for (size_t i = metric.items.size(); i-- > left;) metric.Add(Item(metric.items[i].ItemId(), 1));
}

void TutorialActionCompleteTamagochiTasks::Stroke(MetricSettings& metric) const {
    metric.SetCurrent(mode == CompletingTasksMode::LeftOne ? metric.max / 2 : metric.max);
}
