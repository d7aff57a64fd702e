#pragma once

#include "state/entities/EntityBase.h"
#include "state/items/Item.h"

class ComponentMapObjectData;
class TaskData;
class TownUnit;

// A collectable that is saved as an entity, and wanders over one open area if its view can walk. A tap pays its
// group's drop, and one of its own.
class EntityClicker : public EntityBase {
    OBJECT(EntityClicker, EntityBase)
public:
    // The order kind whose requests are its own drop.
    TaskData* TaskGenerator() const;
    // A new draw each time.
    ItemList GetDrop() const;

    // Whether it was collected.
    bool OnTap(bool isOwn);
    // Without asking the manager.
    void Collect();

protected:
    void Init() override;
    void OnViewEnable() override;

private:
    int taskGenerator = -1;

    Ref<ComponentMapObjectData> map;
    Ref<TownUnit> animal;
};
