#pragma once

#include "entities/characters/EntityCitizen.h"
#include "tourists/tourists/ITouristSpot.h"

// A snowman. While he is being built, in the state UPGRADE, he wears what Santa's orders have brought in, and a tap on
// him leads to Santa. Finished, he has premade orders of his own, and otherwise leads on to the creature in the grotto.
// A script moves him from one to the other.
class EntitySnowman : public EntityCitizen, public ITouristSpot {
    OBJECT(EntitySnowman, EntityCitizen)
public:
    // Ids of items, each once.
    std::vector<int32_t> ItemsAcquired;
    Event<const ItemList&> OnItemAcquired;

    bool IsWaitingForQuest() const override { return bool(Quest()); }
    bool CanTakeQuest() const override;

    // He never walks.
    void StartMoving() override {}
    void StartMoving(EntityBase*) override {}
    void StopMoving() override {}

    // Whoever ends an order. Those of Santa count while this one is being built.
    void Sold(EntityNPC& npc, const SharedOrder& order, bool completed);
    bool OnTap(bool isOwn);

    SceneObject* ViewGameObject() const override { return Base::ViewGameObject(); }
    Vector3 GetTargetPosition() const override { return Position() + Vector3(1, 0, 1); }
    Vector3 GetTargetNearPosition() const override;

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnViewEnable() override;
    void OnAfterStateChanged(EntityState previous, EntityState taken) override;

private:
    void LeadToSanta();
    bool LeadToGrotto();

    Ref<EntityData> orderBoard;  // the kind at which Santa is served
};
