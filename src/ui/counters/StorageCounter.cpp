/*
 * Feeds PlayerCounter from one storage, and has it follow storage and VIP booster events besides
 * those of items.
 */
#include "ui/counters/StorageCounter.h"

#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "state/items/PlayerItems.h"

FIELDS(StorageCounter, storage)

void StorageCounter::OnWake() {
    // First, since it sets the indicator that Follow uses.
    PlayerCounter::OnWake();
    ItemStorage::OnStorageUpdate.Add<&StorageCounter::Follow>(this);
    VIP::OnVIPBoosterActiveChanged.Add<&StorageCounter::Follow>(this);
}

bool StorageCounter::Counts(const PlayerItems& items, int id) const {
    return items.GetStorage(storage).FilteredItems().contains(id);
}

double StorageCounter::Total(const PlayerItems& items) const { return items.GetStorage(storage).CurrentAmount(); }

std::optional<int> StorageCounter::Limit(const PlayerItems& items) const {
    const ItemStorage& counted = items.GetStorage(storage);
    // An unlimited storage passes 0 as the maximum, while an empty result would leave the old one;
    // a capacity of 99.9 counts as 99.
    return counted.Unlimited() ? 0 : FloorTo(counted.MaxCapacity());
}
