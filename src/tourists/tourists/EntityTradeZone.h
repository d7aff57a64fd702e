#pragma once

#include "state/entities/EntityBase.h"
#include "tourists/tourists/ITouristSpot.h"

class ComponentMapObjectData;

// Something to look at on a stroll. It takes no taps, and gives no orders.
class EntityTradeZone : public EntityBase, public ITouristSpot {
    OBJECT(EntityTradeZone, EntityBase)
public:
    SceneObject* ViewGameObject() const override { return Base::ViewGameObject(); }
    Vector3 GetTargetPosition() const override { return PointWithin(0.25f); }
    Vector3 GetTargetNearPosition() const override { return PointWithin(0.5f); }

protected:
    void Init() override;

private:
    // Within that share of its footprint, to each side.
    Vector3 PointWithin(float share) const;

    ComponentMapObjectData* map = nullptr;
};
