/*
 * Collects the placements of all groups in the scene as copies, turns their positions from the
 * group's space into world space, and passes on those with a valid, unused number and a kind.
 */
#include "state/entities/EntityPlacements.h"

#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Log.h"

FIELDS(EntityPlacement, number, kind, Position, IsFlipped, state)
FIELDS(EntityPlacements, placements)

std::vector<EntityPlacement> EntityPlacements::Gather() {
    std::vector<EntityPlacement> all;
    std::unordered_set<int> numbers;
    for (EntityPlacements* group : Scenes::FindAll<EntityPlacements>()) {
        for (EntityPlacement placement : group->placements) {
            int number = placement.number;
            // The order counts: a number out of range never enters the set, but one without a kind
            // does. A second placement 5 is refused even when the first 5 had no kind.
            const char* fault = number < 1 || number > EntityIDs::MaxNumber ? "has a number out of range"
                                : !numbers.insert(number).second            ? "has the number of another"
                                : !placement.kind.Id()                      ? "has no kind"
                                                                            : nullptr;
            placement.Position = group->GetObject().ToWorld(placement.Position);
            if (fault) Log::Error(Format("Entity placement {0} {1}", number, fault), group);
            else all.push_back(std::move(placement));
        }
    }
    return all;
}
