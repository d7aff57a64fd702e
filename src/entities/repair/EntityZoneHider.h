#pragma once

#include "state/entities/EntityBase.h"

// A screen over a part of the map. It takes no taps.
class EntityZoneHider : public EntityBase {
    OBJECT(EntityZoneHider, EntityBase)
public:
    // For authored callbacks that tell whether the zone is open.
    void Suicide(bool really);

protected:
    // Without the base's event.
    void Init() override;
};
