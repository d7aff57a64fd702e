/*
 * Narrows a player counter to one item: Counts picks the id that matters, and Total gives its
 * amount.
 */
#pragma once

#include "ui/counters/PlayerCounter.h"

class ItemData;

// Counts one kind of item.
class ItemCounter : public PlayerCounter {
    OBJECT(ItemCounter, PlayerCounter)
protected:
    bool Counts(const PlayerItems& items, int id) const override;
    double Total(const PlayerItems& items) const override;

private:
    Ref<ItemData> item;
};
