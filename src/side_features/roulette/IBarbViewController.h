#pragma once

#include "engine/object/Event.h"
#include "state/items/Item.h"

// A wheel of prizes, as its window sees it.
class IBarbViewController {
public:
    virtual ~IBarbViewController() = default;

    Event<> OnStart;
    Event<const Item&> OnFinish, OnChangeReward;

    // Spins it, unless it is spinning.
    virtual void Run() = 0;
    // One for each sector. None leaves what the sectors show.
    virtual void SetRewards(const ItemList& rewards) = 0;
    // The prize under the pointer.
    virtual Item GetReward() = 0;
    // Turns the wheel, in degrees.
    virtual void SetPosition(float number) = 0;
    virtual int GetPrizesCount() const = 0;
    // Turns that sector under the pointer.
    virtual void SetCurrentSector(int sector) = 0;
};
