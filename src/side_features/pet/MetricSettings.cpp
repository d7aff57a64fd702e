/*
 * Keeps how far one need of a pet is met and says when it is full. Add and Swipe store the new
 * value before they raise OnFilled, so its listeners already see a full need; Reset empties the
 * need again, wholly or by chance.
 */
#include "side_features/pet/MetricSettings.h"

#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "state/items/ItemData.h"

FIELDS(MetricSettings::ItemSettings, itemType, meterPerItem, max, Current)
FIELDS(MetricSettings, type, max, isSwipeType, items, Mode, ResetChance, current)

int MetricSettings::ItemSettings::ItemId() const { return itemType ? itemType->id : Item::NoKind; }

int MetricSettings::Current() const {
    if (isSwipeType) return current;
    int sum = 0;
    for (const ItemSettings& food : items) sum += food.Current;
    return sum;
}

void MetricSettings::SetCurrent(int value) {
    if (isSwipeType) current = value;
}

const MetricSettings::ItemSettings* MetricSettings::Food(int itemId) const {
    const auto found = std::ranges::find(items, itemId, &ItemSettings::ItemId);
    return found == items.end() ? nullptr : &*found;
}

bool MetricSettings::Add(const Item& item) {
    const auto food = std::ranges::find(items, item.Id(), &ItemSettings::ItemId);
    if (food == items.end() || item.Count() <= 0 || food->IsFull()) return false;
    // One item that fills 25, added to 90 with a max of 100, gives 115 and is cut to 100. The cap
    // comes before the turn to int.
    const double filled = food->Current + std::floor(item.Count() * food->meterPerItem);
    food->Current = TruncateTo(std::min<double>(filled, food->max));
    if (IsFull()) OnFilled(*this);
    return true;
}

void MetricSettings::Swipe() {
    if (current >= max) return;
    ++current;
    if (IsFull()) OnFilled(*this);
}

void MetricSettings::Reset() {
    // Asked anew for each food that has something in it, so a random reset may empty one food and
    // leave another.
    auto isDue = [this] { return Mode == ResetMode::FullReset || Random::Value() <= ResetChance; };
    if (isSwipeType) {
        if (isDue()) current = 0;
        return;
    }
    for (ItemSettings& food : items)
        if (food.Current > 0 && isDue()) food.Current = 0;
}
