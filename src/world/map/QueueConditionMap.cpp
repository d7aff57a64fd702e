/*
 * Holds while no drag runs, and reports a change at each switch of the map's mode that finds it
 * holding.
 */
#include "world/map/QueueConditionMap.h"

#include "world/map/Map.h"

bool QueueConditionMap::IsValid() const { return !Map::IsDragging(); }

void QueueConditionMap::Subscribe() { Map::OnModeChanged.Add<&QueueConditionMap::CheckMap>(this); }

void QueueConditionMap::Unsubscribe() { Map::OnModeChanged.Remove<&QueueConditionMap::CheckMap>(this); }

void QueueConditionMap::CheckMap() {
    if (IsValid()) CallConditionModified();
}
