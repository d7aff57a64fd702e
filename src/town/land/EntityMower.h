#pragma once

#include "core/collections/IntPair.h"
#include "town/land/EntityLandDweller.h"

class UnitAppearance;

// Mows land that is for sale, which a tap on it offers. It stops when the land has been cleared.
class EntityMower : public EntityLandDweller {
    OBJECT(EntityMower, EntityLandDweller)
public:
    bool OnSelect(bool isCurrentPlayer);
    void OnTimerEnd(Area& area);

protected:
    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    void SwitchOff();
    Routine UpdateAnimations();

    IntPair loopCount{2, 4};  // how often it plays a working state, between two rests

    Ref<UnitAppearance> unitAppearence;
    RoutineHandle working;
};
