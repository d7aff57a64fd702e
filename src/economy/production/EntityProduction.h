#pragma once

#include "engine/object/Owned.h"
#include "state/items/Item.h"

// So many of an item kind: what a job will make, or what waits to be claimed.
class EntityProduction : public Object {
public:
    double Count = 0;

    // Item::NoKind when it stands for no product.
    int ID() const { return id; }
    void SetID(int value) { id = value; }
    // None also for a kind that the item table no longer has.
    ItemData* AsItem() const;
    void SetAsItem(const ItemData* kind);
    double GetCount() const { return Count; }
    // A new stack.
    operator Item() const { return Item(id, Count); }

    virtual JsonObject Serialize() const;
    virtual void Deserialize(const JsonObject& json);

protected:
    EntityProduction() = default;
    EntityProduction(int id, double count) : Count(count), id(id) {}

private:
    int id = Item::NoKind;
};
