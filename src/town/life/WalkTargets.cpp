/*
 * Holds the walk points of each kind of unit and draws random spots around them; WalkableUnit gets
 * at them through GetUnitPoints().
 */
#include "town/life/WalkTargets.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityData.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"

FIELDS(WalkTargets::WalkPoint, point, distRandom)
FIELDS(WalkTargets::UnitPoints, unit, points)
FIELDS(WalkTargets, targets)

Vector3 WalkTargets::WalkPoint::Get() const {
    float z = Random::Range(-distRandom, distRandom), x = Random::Range(-distRandom, distRandom);
    // With a distRandom of 2 around (10, 0, 5), x falls in 8 to 12 and z in 3 to 7; the height
    // stays.
    return GetCenter() + Vector3(x, 0, z);
}

int WalkTargets::WalkPoint::AreaIndex() const {
    Map* map = Map::Instance();
    // Looks up the cells around the centre, of which the first decides the area.
    NodeArea nodes = map ? map->GetNodesInArea(Bounds{GetCenter(), Vector3(1)}) : NodeArea();
    return nodes.IsEmpty() ? -1 : ExAreas::AreaIndex(nodes[0]);
}

std::optional<Vector3> WalkTargets::UnitPoints::GetRandomPoint() const {
    return points.empty() ? std::nullopt : std::optional(ExList::GetRandom(points).Get());
}

std::optional<Vector3> WalkTargets::UnitPoints::GetRandomAvailiablePoint() const {
    std::vector<const WalkPoint*> open;
    // The centre decides, not the spot drawn later, which may lie up to distRandom away on either
    // axis.
    for (const WalkPoint& candidate : points)
        if (Area* area = AreaManager::GetArea(candidate.AreaIndex()); area && area->Unlocked())
            open.push_back(&candidate);
    return open.empty() ? GetRandomPoint() : ExList::GetRandom(open)->Get();
}

const WalkTargets::UnitPoints* WalkTargets::GetUnitPoints(const EntityData* kind) {
    if (instance)
        for (const UnitPoints& entry : instance->targets)
            if (entry.unit == kind) return &entry;
    return nullptr;
}
