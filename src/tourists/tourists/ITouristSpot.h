#pragma once

#include "engine/object/Callback.h"
#include "quests/orders/QuestInfo.h"

namespace Engine {
class SceneObject;
}

// An entity that tourists walk to. The centre registers it by itself.
class ITouristSpot {
public:
    // None without a view.
    virtual SceneObject* ViewGameObject() const = 0;
    // Where one who is sent there goes.
    virtual Vector3 GetTargetPosition() const = 0;
    // Where one who strolls comes by: it may be another at each call.
    virtual Vector3 GetTargetNearPosition() const = 0;

protected:
    ~ITouristSpot() = default;
};

// A spot that takes tourists in, each with an order of its own.
class ITouristTarget {
public:
    // A new order, or none when it has no kind of orders.
    virtual SharedOrder GetTask() = 0;
    // Seconds that a tourist stays once his order is paid.
    virtual int GetCooldown() const = 0;
    // How many may book it at once.
    virtual int GetCapacity() const = 0;
    virtual bool CanUpgrade() const = 0;
    // Asks for the price first, if there is one.
    virtual void Upgrade(Callback<> onUpgraded) = 0;

protected:
    ~ITouristTarget() = default;
};
