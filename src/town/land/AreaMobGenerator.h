#pragma once

#include "engine/scene/Component.h"

class Area;
class EntityBase;
class EntityData;

// Sends a cleaner to each area whose timer runs.
class AreaMobGenerator : public Component {
    OBJECT(AreaMobGenerator, Component)
public:
    // Also when a running timer is shortened, and for a timer that is restored.
    void OnTimerBegin(Area& area);
    void OnTimerEnd(Area& area);

    void OnWake() override;

private:
    void OnEntitiesLoaded();
    void MakeCleaner(Area& area);

    Ref<EntityData> cleanerData;
    std::map<int, Ref<EntityBase>> cleaners;  // by the area's index; null once a load has cleared it away
};
