#pragma once

#include "support/EntityTest.h"
#include "support/WorldTouches.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

// Entities that stand on a map of plain ground around the origin, under the game's camera.
class MapObjectTest : public EntityTest {
protected:
    // Before the start. A kind with a standing picture, these members of its map component, and no other.
    int Building(std::string_view path, std::string_view mapMembers);
    // With these further children in the scene.
    Player& StartOnMap(std::string_view moreInScene = "");

    static ComponentMapObjectData& MapOf(const EntityBase& entity) { return *entity.GetData<ComponentMapObjectData>(); }
    static MapObject& ViewOf(const EntityBase& entity) { return *MapOf(entity).GetMapObject(); }
    // Whose footprint covers that point of the ground.
    static EntityBase* StandingAt(Vector3 point);
    // A long press on it, and a way of the finger after which it holds the entity at that place.
    static void Carry(EntityBase& entity, Vector3 to);
};
