#pragma once

#include "core/data/DatabaseCategory.h"
#include "engine/scene/Component.h"

namespace Engine {
class WalkObstacle;
}
class EntityBase;
class EntityData;
class EntityView;
class IMapObject;
class PlayerEntities;

// Says what town units walk around, and gives each view of such an entity an obstacle as large as its footprint.
// What is being dragged is in nobody's way.
class ObstacleSettings : public Component {
    OBJECT(ObstacleSettings, Component)
public:
    bool NeedObstacle(const EntityBase& entity) const;
    // Nothing without a view or a map component, and for a view that has one.
    void CreateObstacle(EntityBase& entity) const;
    // For the local player's entities.
    void SetObstacles() const;

    void OnWake() override;

private:
    void OnEntitiesLoaded(PlayerEntities& list);
    void OnEntityVisibility(EntityView& view, bool isVisible);
    void OnDragStart(IMapObject& object);
    void OnDragFinalize(IMapObject* object);

    std::vector<DatabaseCategory> ObstaclesCategories;
    std::vector<Ref<EntityData>> exceptionForObstacles;
    Ref<WalkObstacle> obstaclePrefab;
};
