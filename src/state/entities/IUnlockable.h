#pragma once

#include "engine/object/Event.h"
#include "state/items/Item.h"

// Something that stands on the map broken or locked until the player may use it.
class IUnlockable {
public:
    Event<IUnlockable&> OnRepaired;

    virtual int GetUnlockLevel() const = 0;
    virtual bool IsRepaired() const = 0;
    // Empty when it can't be paid for.
    virtual ItemList GetPrice() const = 0;

protected:
    ~IUnlockable() = default;
};
