#pragma once

#include "engine/object/Listening.h"
#include "state/entities/EntityBase.h"
#include "tourists/tourists/ITouristSpot.h"

class ComponentAnimatorData;
class ComponentMapObjectData;
class ComponentUpgradesData;
class ViewEnableOnJob;

// Takes tourists in: each waits for the player to pay his order, and then stays for a while. A kind has a map
// component, and an empty queue where upgrades change its places.
class EntityAttraction : public EntityBase, public ITouristSpot, public ITouristTarget {
    OBJECT(EntityAttraction, EntityBase)
public:
    // Whether the order came from an attraction of that kind.
    static bool GivesOrder(const EntityData& kind, const QuestInfo& order);

    SharedOrder GetTask() override;
    int GetCooldown() const override { return taskCooldown; }
    // What the last upgrade that was taken grants.
    int GetCapacity() const override;
    bool CanUpgrade() const override;
    void Upgrade(Callback<> onUpgraded) override;

    SceneObject* ViewGameObject() const override { return Base::ViewGameObject(); }
    Vector3 GetTargetPosition() const override;
    Vector3 GetTargetNearPosition() const override;

    // Somebody is inside on a paid order.
    bool IsWorking() const;
    // Somebody who has booked it hasn't been paid for, also on his way here.
    bool IsWaiting() const;
    void CheckStatus();
    void RefreshBubble();

    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    // Of its animators: somebody rides.
    static const int32_t IsEnabledHash;

    void TakeNextUpgrade();

    int generator = 0;  // an order kind's id
    int taskCooldown = 0;

    // The entity's own components, which stay readable as long as it does.
    ComponentMapObjectData* map = nullptr;
    ComponentAnimatorData* anim = nullptr;
    ComponentUpgradesData* upgradesData = nullptr;
    Ref<ViewEnableOnJob> jobView;
    Listening heard{this};
};
