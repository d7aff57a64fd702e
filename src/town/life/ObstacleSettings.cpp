/*
 * Keeps walk obstacles in step with the entities on the map. The first load of the local player's
 * entities covers those that have a view by then, and from there on OnEntityVisibility() covers
 * each view as it appears. Both go through NeedObstacle() and CreateObstacle(). A drag switches
 * the obstacle off at its start; its end refits it and switches it on.
 */
#include "town/life/ObstacleSettings.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/walk/WalkObstacle.h"
#include "state/entities/PlayerEntities.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(ObstacleSettings, ObstaclesCategories, exceptionForObstacles, obstaclePrefab)

static WalkObstacle* ObstacleOf(const SceneObject& view) { return view.GetComponentBelow<WalkObstacle>(true); }

static void FitToFootprint(WalkObstacle& obstacle, const ComponentMapObjectData& onMap) {
    // Half the height up, so that the box stands on the view's origin: a Size.y of 3 puts the
    // centre at 1.5.
    obstacle.center = AxisUp * (onMap.Size.y * 0.5f);
    obstacle.size = onMap.GetSize(true);
}

void ObstacleSettings::OnWake() {
    PlayerEntities::OnLoaded.Add<&ObstacleSettings::OnEntitiesLoaded>(this);
    Map::OnDragStart.Add<&ObstacleSettings::OnDragStart>(this);
    Map::OnDragFinalize.Add<&ObstacleSettings::OnDragFinalize>(this);
}

void ObstacleSettings::OnEntitiesLoaded(PlayerEntities& list) {
    if (!Player::IsCurrent(list.GetPlayer())) return;
    // Once is enough: later views are caught by the listener added below, which a second load
    // would add again.
    PlayerEntities::OnLoaded.Remove<&ObstacleSettings::OnEntitiesLoaded>(this);
    SetObstacles();
    EntityBase::OnEntityVisibility.Add<&ObstacleSettings::OnEntityVisibility>(this);
}

bool ObstacleSettings::NeedObstacle(const EntityBase& entity) const {
    const EntityData& kind = entity.GetEntityData();
    // An exception is one exact kind, and it outweighs the listed category.
    return ExList::Contains(ObstaclesCategories, kind.Category()) && !ExList::Contains(exceptionForObstacles, &kind);
}

void ObstacleSettings::SetObstacles() const {
    for (EntityBase* entity : PlayerEntities::Current()->GetEntities())
        if (NeedObstacle(*entity)) CreateObstacle(*entity);
}

void ObstacleSettings::OnEntityVisibility(EntityView& view, bool isVisible) {
    if (isVisible && view.Entity() && NeedObstacle(*view.Entity())) CreateObstacle(*view.Entity());
}

void ObstacleSettings::CreateObstacle(EntityBase& entity) const {
    auto* onMap = entity.GetData<ComponentMapObjectData>();
    SceneObject* view = entity.ViewGameObject();
    // A view that is shown again may still carry its obstacle, and the last test keeps it from
    // getting a second.
    if (!onMap || !view || !obstaclePrefab || ObstacleOf(*view)) return;
    WalkObstacle& obstacle = Instantiate(*obstaclePrefab, view);
    obstacle.GetObject().SetLocalPosition({});
    FitToFootprint(obstacle, *onMap);
}

void ObstacleSettings::OnDragStart(IMapObject& object) {
    if (WalkObstacle* obstacle = ObstacleOf(object.GetSceneObject())) obstacle->SetEnabled(false);
}

// Confirmed or cancelled, and perhaps turned meanwhile.
void ObstacleSettings::OnDragFinalize(IMapObject* object) {
    WalkObstacle* obstacle = object ? ObstacleOf(object->GetSceneObject()) : nullptr;
    if (!obstacle) return;
    // Fitted before it is enabled, so that it doesn't come back in its old shape. An object
    // without data keeps the old size but is enabled all the same.
    if (auto* view = dynamic_cast<MapObject*>(object); view && view->Data()) FitToFootprint(*obstacle, *view->Data());
    obstacle->SetEnabled(true);
}
