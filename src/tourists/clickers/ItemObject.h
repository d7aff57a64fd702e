#pragma once

#include "state/items/Item.h"
#include "tourists/clickers/ClickerObjectBase.h"

// An item stack lying on the ground.
class ItemObject : public ClickerObjectBase {
    OBJECT(ItemObject, ClickerObjectBase)
public:
    // Nothing lies on the ground so far: the stack goes straight into the current player's storage, full or not,
    // and the answer is none.
    static ItemObject* Create(const Item& item, Vector3 position);
};
