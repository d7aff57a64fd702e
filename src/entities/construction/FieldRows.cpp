/*
 * Lines a dragged field up with a neighbour of the same kind. Join goes through the controller's
 * fields of that kind, looks for one that touches the dragged one side by side, and moves the
 * place along the shared side until both are level.
 */
#include "entities/construction/FieldRows.h"

#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityFarm.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

static bool IsSame(float a, float b) { return std::abs(a - b) < 0.1f; }

Vector3 FieldRows::Join(IMapObject& dragged, Vector3 place) {
    const auto* view = dynamic_cast<const MapObject*>(&dragged);
    const EntityBase* entity = view ? view->Entity() : nullptr;
    if (!entity || !entity->Controller()) return place;
    const auto* site = dynamic_cast<const EntityBuilder*>(entity);
    const EntityData* kind = site ? site->Entity() : &entity->GetEntityData();

    const Vector3 size = dragged.GetSize(true);
    std::optional<Vector3> joined;
    for (const EntityFarm* field : entity->Controller()->GetEntities<EntityFarm>(kind)) {
        if (field == entity) continue;
        const Vector3 way = field->Position() - place;
        for (int along : {0, 2}) {
            const int across = 2 - along;
            // With size 3, a place at x 13, z 11 touches a field at 10, 10: across is 3, along is
            // 1, so z becomes 10.
            const bool isBeside = IsSame(std::abs(way[across]), size[across]) && std::abs(way[along]) < size[along];
            if (!isBeside) continue;
            // Already level with one neighbour, which outweighs a shift found earlier.
            if (IsSame(way[along], 0)) return place;
            Vector3 inLine = place;
            inLine[along] = field->Position()[along];
            // The first free shift wins, but the search goes on for a level neighbour.
            if (!joined && Map::CheckFreeSpace(&dragged, inLine)) joined = inLine;
        }
    }
    return joined.value_or(place);
}
