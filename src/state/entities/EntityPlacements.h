#pragma once

#include "engine/scene/Component.h"
#include "engine/system/Json.h"
#include "state/entities/EntityID.h"

class EntityData;

// An entity that every profile has until it is removed in play.
struct EntityPlacement {
    RECORD(EntityPlacement)
    EntityID ID() const { return EntityIDs::Authored(number); }

    int number = 0;  // saves know it by this: never used twice, never changed
    Ref<EntityData> kind;
    Vector3 Position;
    bool IsFlipped = false;
    JsonObject state = nullptr;  // read like a saved record while the profile has none
};

// The entities that stand in the scene from the start, placed relative to this object. A scene may have many:
//
//     { "is": "EntityPlacements", "placements": [ { "number": 901, "kind": "bakery", "Position": [4, 0, 7] } ] }
class EntityPlacements : public Component {
    OBJECT(EntityPlacements, Component)
public:
    // Those of all active objects in scene order, with world positions. Faulty ones are logged and left out.
    static std::vector<EntityPlacement> Gather();

private:
    std::vector<EntityPlacement> placements;
};
