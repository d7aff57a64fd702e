#pragma once

#include "entities/collectables/EntityCollectable.h"

class ComponentJobQueueData;

// Bears the product of its first recipe once for each life, which is spent when the fruit begins to grow. After the
// last harvest it is dead, in the state BROKEN, and waits for a tool or for new lives.
class EntityPlant : public EntityCollectable {
    OBJECT(EntityPlant, EntityCollectable)
public:
    ComponentJobQueueData* Jobs() const { return jobs; }
    // None for a kind without a recipe, which never grows.
    ItemData* Fruit() const;
    bool GotDrop() const;
    // No life is left, and no fruit grows or waits.
    bool IsDead() const;
    // Unless a fruit grows or waits already.
    void StartGrow();

    bool IsCollectable() const override { return IsDead(); }
    bool CanCollect() const override { return IsDead() && EntityCollectable::CanCollect(); }
    CollectResult Collect(bool forced, const ItemData* tool = nullptr) override;
    // 0 kills it with all its fruit; more revive it. One that is being felled is past both.
    void SetLives(uint8_t liveCount) override;

protected:
    void Init() override;
    void Start() override;

private:
    bool IsBearing() const;
    void OnHarvest() { StartGrow(); }
    void OnAllHarvested();

    // The entity's own component, which stays readable as long as it does.
    ComponentJobQueueData* jobs = nullptr;
    Ref<ItemData> fruit;
};
