/*
 * Keeps the shared list of enabled collectors and calls OnListChanged after it has changed.
 */
#include "engine/walk/NavMeshCollector.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(NavMeshCollector, affectedAgents)

bool NavMeshCollector::AffectsAgentType(int agentType) const {
    // None for an empty list; {3, -1} takes 3 but not 5.
    return !affectedAgents.empty() && (affectedAgents[0] == -1 || std::ranges::count(affectedAgents, agentType));
}

void NavMeshCollector::OnEnable() {
    collectors.push_back(this);
    OnListChanged();
}

void NavMeshCollector::OnDisable() {
    std::erase(collectors, this);
    OnListChanged();
}

}
