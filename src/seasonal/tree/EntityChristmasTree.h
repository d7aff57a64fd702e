#pragma once

#include "services/notifications/PushNotifications.h"
#include "state/entities/EntityBase.h"
#include "state/items/Item.h"
#include "tourists/tourists/ITouristSpot.h"

class ComponentJobQueueData;
class ComponentMapObjectData;
class ComponentUpgradesData;

// Each decoration that the player hangs on it brings a present after a while. A tap opens all that wait, and each holds
// what an order generator thinks up. It grows with its upgrades, whose multipliers are its levels; each level also
// brings a place for one more present. It has a queue, whose slots count the running job too.
class EntityChristmasTree : public EntityBase, public ITouristSpot, public PushNotifications::ISender {
    OBJECT(EntityChristmasTree, EntityBase)
public:
    // What one kind of decoration brings. Their order is that of the gift boxes, from plain to precious.
    struct PresentJob {
        RECORD(PresentJob)
        int PresentType = Item::NoKind;  // the decoration, an item kind's id; the waiting present has it too
        int JobLength = 0;               // seconds
        int Generator = 0;               // an order kind's id
    };

    std::vector<PresentJob> Presents;

    Event<const PresentJob&> OnDecorationUsed;
    Event<> OnRewardReady;
    // For each present that is opened, with its items and the place of its kind among Presents.
    Event<const ItemList&, int> OnBeforeRewardCollected, OnRewardCollected;
    Event<> OnProduceBegin;
    Event<int> OnLevelUp;

    bool RewardReady() const;
    bool GotAvailiableSlot() const;
    // The last one of that decoration, or none.
    const PresentJob* FindJob(int itemId) const;

    void UseDecoration(int itemId);
    // As a tap: false when it isn't for the presents.
    bool CollectRewards(bool isOwn);
    // Until one doesn't fit into the storages: that one and those behind it stay, and the answer is false.
    bool CollectRewards();

    bool IsUpgradePossible() const;
    int GetCurrentLevel() const;
    // Asks for the price first, unless forced.
    void Upgrade(bool forced = false);

    SceneObject* ViewGameObject() const override { return Base::ViewGameObject(); }
    Vector3 GetTargetPosition() const override;
    Vector3 GetTargetNearPosition() const override { return GetTargetPosition(); }
    std::vector<PushNotifications::Message> PushMessage() override;

protected:
    void Init() override;
    void OnViewEnable() override;

private:
    enum class Opened { Yes, Discarded, NoRoom };

    void TellRewardReady() { OnRewardReady(); }
    void TellProduceBegin() { OnProduceBegin(); }
    Opened Open(const Item& present, bool isFirst);
    int RewardIndex(int generator) const;
    int NextSlotPrice() const;
    bool CanPaySlotBeside(const ItemList& price) const;
    void BuyNextLevel();
    void TakeNextLevel();

    // The entity's own components, which stay readable as long as it does.
    ComponentJobQueueData* jobs = nullptr;
    ComponentMapObjectData* map = nullptr;
    ComponentUpgradesData* upgrades = nullptr;
};
