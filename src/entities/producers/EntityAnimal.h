#pragma once

#include "economy/production/ExtraDrop.h"
#include "state/entities/EntityBase.h"

class ComponentJobQueueData;
class ComponentMapObjectData;
class EntityYard;
class IMapObject;
class Node;

// Lives in a yard. It is hungry while its queue is empty, is fed by adding a job to that, and is ready when a product
// waits there. One that finds no yard when it starts is destroyed.
class EntityAnimal : public EntityBase, public ExtraDrop {
    OBJECT(EntityAnimal, EntityBase)
public:
    // Lets the map place animals only where a yard has room for them.
    static void Install();
    // The nearest of the local player's yards that takes the kind and has room.
    static EntityYard* FindYard(const EntityData* kind, Vector3 worldPosition);
    // The same among its own player's.
    EntityYard* FindYard() const;

    // After each claimed product, and its extra drop.
    Event<> OnCollected;

    EntityYard* Yard() const;
    ComponentJobQueueData* Jobs() const { return jobs; }
    ComponentMapObjectData* MapObjectData() const { return map; }

    void OnBuild() override { isNewEntity = true; }

protected:
    void Init() override;
    void Start() override;
    void OnDestroy(bool isClearing) override;
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    void OnViewEnable() override;
    void OnViewDisable() override;
    virtual void PassToYard(SceneObject*& target, bool isLongPress);

private:
    friend class EntityYard;

    static bool IsNodeAvailable(IMapObject& object, Node& node);
    void OnProduceBegin() { StateChange(EntityState::PRODUCE); }
    void OnProduceFinish() { StateChange(EntityState::IDLE); }
    void OnDropClaimed();

    bool PassAllClicksToYard = true;  // else only long presses

    Ref<EntityYard> yard;
    // The entity's own components, which stay readable as long as it does.
    ComponentJobQueueData* jobs = nullptr;
    ComponentMapObjectData* map = nullptr;
    bool isNewEntity = false;
};
