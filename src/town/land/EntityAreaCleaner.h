#pragma once

#include "entities/repair/EntityTemporary.h"

class UnitAppearance;

// Works on an area while that is being cleared.
class EntityAreaCleaner : public EntityTemporary {
    OBJECT(EntityAreaCleaner, EntityTemporary)
protected:
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    Routine PlayAnimations();

    Ref<UnitAppearance> unitAppearance;
    RoutineHandle playing;
};
