#pragma once

#include "engine/object/Event.h"
#include "state/items/Item.h"

// One need of a pet: food fills it, or strokes do. Each pet has its own copies of its kind's.
//
//     { "type": "Hunger", "items": [{ "itemType": "bread", "meterPerItem": 25 }, { "itemType": "cheese", "max": 25 }] }
//     { "type": "Happiness", "max": 12, "isSwipeType": true }
class MetricSettings : public Object {
    OBJECT(MetricSettings, Object)
public:
    enum class Metric : int32_t { Hunger, Warmth, Happiness };
    enum class ResetMode : int32_t { FullReset, RandomReset };

    struct ItemSettings {
        RECORD(ItemSettings)
        int ItemId() const;
        bool IsFull() const { return Current >= max; }

        Ref<ItemData> itemType;
        int meterPerItem = 15;  // what one of it fills
        int max = 100;          // the most that it can fill
        int Current = 0;
    };

    // It has reached its maximum. All pets share the event.
    static inline Event<MetricSettings&> OnFilled;

    Metric type = Metric::Hunger;
    int max = 100;
    bool isSwipeType = false;
    std::vector<ItemSettings> items;
    ResetMode Mode = ResetMode::FullReset;
    float ResetChance = 0.5f;
    int current = 0;  // strokes

    // The strokes, or what all its foods have filled together.
    int Current() const;
    // Only of strokes.
    void SetCurrent(int value);
    bool IsFull() const { return Current() >= max; }

    // None for what it doesn't eat.
    const ItemSettings* Food(int itemId) const;
    // False for what it doesn't eat, or has had enough of.
    bool Add(const Item& item);
    void Swipe();
    void Reset();
};
ENUM(MetricSettings::Metric, Hunger, Warmth, Happiness)
ENUM(MetricSettings::ResetMode, FullReset, RandomReset)
