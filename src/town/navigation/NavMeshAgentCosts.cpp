/*
 * On start, hands the listed area costs to the walking agent on the same object; without an agent
 * it logs an error and stops.
 */
#include "town/navigation/NavMeshAgentCosts.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/walk/WalkAgent.h"

FIELDS(NavMeshAgentCosts, costs)
FIELDS(NavMeshAgentCosts::CostOverride, AreaIndex, Cost)

void NavMeshAgentCosts::OnStart() {
    auto* agent = GetComponent<WalkAgent>();
    if (!agent) return Log::Error("The walking agent was not found", this);
    for (const CostOverride& entry : costs) agent->SetAreaCost(entry.AreaIndex, entry.Cost);
}
