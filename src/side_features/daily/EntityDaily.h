#pragma once

#include "core/time/DateTime.h"
#include "engine/object/Event.h"
#include "state/entities/EntityBase.h"
#include "state/items/ItemDynamic.h"

class ComponentMapObjectData;

// A building with a list of rewards, one for each game day, in their order. A missed day costs nothing, but a run of so
// many rewards has so many days; after that it starts over.
class EntityDaily : public EntityBase {
    OBJECT(EntityDaily, EntityBase)
public:
    Event<> OnBeforeCollected, OnCollected;
    // What is to be shown now: a reward that waits, or that today's was taken.
    Event<> OnShowReady, OnShowCollected;

    int BonusPosition = 0;        // today's place in the list
    Ref<SceneObject> dropTarget;  // from which the rewards fly; else the view

    bool IsCollected() const { return isCollected; }
    void SetIsCollected(bool value);
    // The counts may depend on L, the local player's level, and F, the number of his friends.
    virtual ItemList BonusList() const;
    // None when the list is empty.
    Item TodaysBonus() const;

    void DoCollect();
    // A new game day has begun.
    void SkipToNextDay();
    // Tells again what is to be shown.
    void Refresh();

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnViewEnable() override;

    // The entity's own component, which stays readable as long as it does.
    ComponentMapObjectData* map = nullptr;

private:
    void StartOver();

    std::vector<ItemDynamic> bonusList;

    bool isCollected = false;
    std::optional<DateTime> firstCollectDate;  // the midnight before the run's first reward
};
