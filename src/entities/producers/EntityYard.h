#pragma once

#include "entities/producers/EntityAnimal.h"

class UnitPath;

// Holds the animals of one kind, and answers for their queues as a whole. It saves which they are.
//
//     "behaviour": { "is": "EntityYard", "unitType": "cow", "minUnits": 2, "maxUnits": 4 }
class EntityYard : public EntityBase {
    OBJECT(EntityYard, EntityBase)
public:
    // An animal was fed; the last one has become ready; a product was claimed; and that left nothing to wait for.
    static inline Event<EntityYard&> OnStart, OnReady, OnCollect, OnIdle;

    EntityData* UnitType() const;
    // So many it makes by itself when it starts.
    int MinUnits() const { return minUnits; }
    int MaxUnits() const { return maxUnits; }
    // It is for that kind, and has room.
    bool Takes(const EntityData* kind) const { return kind && kind == UnitType() && !IsFull(); }

    // In the order in which they came. One that is destroyed leaves, so copy it before a loop that may cause that.
    const std::vector<Ref<EntityAnimal>>& Units() const { return units; }
    std::vector<ComponentJobQueueData*> Jobs() const;
    bool UnitExist(const EntityAnimal* animal) const;
    // A full yard ignores it. The camera comes to show a new unit, unless it is held.
    virtual void UnitAdd(EntityAnimal* animal, bool asNewUnit);
    // The animal still names this as its yard.
    virtual void UnitRemove(EntityAnimal* animal);

    // Some animal has a job or a product.
    bool JobsGotJob() const;
    // Every animal has a product, which also holds for an empty yard.
    bool JobsGotDrop() const;
    bool IsReady() const { return JobsGotDrop(); }
    bool IsWorking() const { return JobsGotJob(); }
    virtual bool IsIdle() const { return !JobsGotJob() && !JobsGotDrop(); }

    ComponentMapObjectData* Map() const { return map; }
    Vector2 YardSize() const;
    // Where its animals walk; none without a view, or when that has no graph.
    const UnitPath* GetPath() const;
    // A point of the world inside it, if possible away from the other animals.
    Vector3 GetYardPosition(const EntityAnimal* except) const;

    JsonObject Serialize() override;
    void AfterDeserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void Start() override;
    void OnViewEnable() override;

private:
    bool IsFull() const { return std::ssize(units) >= maxUnits; }
    void TakeIn(EntityAnimal& animal);
    void ShowArrival(Vector3 spot);
    void PlayArrivalPuff();
    void OnAnimalFed() { OnStart(*this); }
    void OnAnimalReady();
    void OnAnimalCollected();

    Ref<EntityData> unitType;
    int minUnits = 0, maxUnits = 0;

    std::vector<Ref<EntityAnimal>> units;
    ComponentMapObjectData* map = nullptr;
    std::vector<Vector3> arrivals;  // that wait for the camera
};
