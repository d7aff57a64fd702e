/*
 * Hooks into the map's checks for a dragged object, and acts only on the one whose entity data is
 * the road's own. For that object a node counts as available where a whole road point fits, and
 * the aimed place is moved to such a point if one is near.
 */
#include "town/roads/RoadPlacing.h"

#include "state/entities/EntityBase.h"
#include "town/roads/RoadBase.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

RoadPlacing::RoadPlacing(RoadBase& road) : road(road) {
    Map::IsNodeAvailable.Add<&RoadPlacing::IsNodeAvailable>(this);
    Map::OnDragAimed.Add<&RoadPlacing::OnDragAimed>(this);
}

bool RoadPlacing::IsBeingBought(const IMapObject& object) const {
    const auto* onMap = dynamic_cast<const MapObject*>(&object);
    const EntityBase* entity = onMap ? onMap->Entity() : nullptr;
    return entity && road.roadEntity && &entity->GetEntityData() == road.roadEntity;
}

bool RoadPlacing::IsNodeAvailable(IMapObject& object, Node& node) const {
    return !IsBeingBought(object) || FitsAt(node.WorldPosition());
}

void RoadPlacing::OnDragAimed(IMapObject& object, Vector3& place) const {
    if (IsBeingBought(object)) place = NearestPlace(place);
}

bool RoadPlacing::FitsAt(Vector3 worldPosition) const { return RoadPoint(worldPosition, road).IsAvailible(); }

// What is held over free cells may cover several points of a wide road, of which the nearest isn't free.
Vector3 RoadPlacing::NearestPlace(Vector3 worldPosition) const {
    for (Vector2 aside : {Vector2(), {1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) {
        // At 0.45 of a cell a neighbour is tried only if the place leans towards it: with cells 2
        // wide, 0.3 + 0.9 = 1.2 snaps to 2, but 0 + 0.9 snaps to 0.
        const Vector3 beside = worldPosition + Vector3(aside.x * road.CellWidth, 0, aside.y * road.CellHeight) * 0.45f;
        if (FitsAt(beside)) return RoadPoint(beside, road).PointToWorld3D();
    }
    return RoadPoint(worldPosition, road).PointToWorld3D();
}
