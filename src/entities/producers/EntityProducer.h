#pragma once

#include "economy/production/ExtraDrop.h"
#include "entities/producers/IEntityProducer.h"
#include "state/entities/EntityBase.h"
#include "state/items/PlayerItems.h"

class ComponentJobQueueData;
class ComponentMapObjectData;

// A building that makes items through its production queue, which its kind must carry. All of its state is the
// queue's. Until its player has loaded it is idle, and neither starts nor gives anything.
class EntityProducer : public EntityBase, public IEntityProducer, public ExtraDrop {
    OBJECT(EntityProducer, EntityBase)
public:
    // One "yes" lets a collect go on, and so does silence.
    static inline Hook<bool(EntityProducer&)> OnTryCollect;
    // A job has begun, or has finished. OnIdle follows every OnCollect, whether the producer is idle or not.
    // OnReady and OnIdle also come when the view appears in that state.
    static inline Event<EntityProducer&> OnStart, OnReady, OnCollect, OnIdle, OnBonusEnd;
    // A job was paid from the storages alone.
    Event<> OnStartJob;

    // Both are none until its player has loaded.
    ComponentJobQueueData* Jobs() const { return jobs; }
    ComponentMapObjectData* Map() const { return map; }

    bool IsReady() const final;
    bool IsWorking() const final;
    bool IsIdle() const override;
    bool DropIsFull() const override;
    EntityDrops GetDrop() const final;
    bool TryCollect(EntityDrop* drop = nullptr) override;

    // Whether the player has what it takes.
    virtual bool CanStart(const ItemCraftData* recipe) const;
    // How long a job that is added now takes: the recipe's time, less what a booster saves.
    virtual int JobSeconds(const ItemCraftData& recipe) const;
    // True when the job was paid and queued now. A shortage goes to Payment, and the job may then follow later.
    // A full queue refuses before anything is paid.
    virtual bool StartJob(const ItemCraftData* recipe);
    virtual bool StartJob(const ItemData* product);
    // The first recipe.
    bool StartJob();
    // All or none.
    virtual bool RemoveComponents(const ItemCraftData& recipe);

protected:
    void Init() override;
    void OnViewEnable() override;
    virtual void PlayerOnLoaded();
    // What a collect has brought, and nobody has seen yet.
    virtual void ShowGains(PlayerItems::EffectStack gains);

private:
    void BuyShortage(const ItemCraftData& recipe);
    bool Claim(EntityDrop* drop);
    void Pump();
    void TellStart() { OnStart(*this); }
    void TellReady() { OnReady(*this); }
    void TellBonusEnd() { OnBonusEnd(*this); }
    PlayerItems& Storages() const { return *PlayerItems::Get(GetPlayer()); }

    // The entity's own components, which stay readable as long as it does.
    ComponentJobQueueData* jobs = nullptr;
    ComponentMapObjectData* map = nullptr;
};
