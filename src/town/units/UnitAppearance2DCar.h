#pragma once

#include "town/units/UnitAppearance2D.h"

// A flat vehicle in four states. Unmirrored, its front view drives down to the left and its back view up to the right.
class UnitAppearance2DCar : public UnitAppearance2D {
    OBJECT(UnitAppearance2DCar, UnitAppearance2D)
public:
    StringHashed AnimFwdMove = "drive_front", AnimBackMove = "drive_back";
    StringHashed AnimFwdIdle = "stand_front", AnimBackIdle = "stand_back";
    bool IsDown = true;  // seen from the front

    void TurnToward(Vector3 target) override;
    void TriggerState(int32_t hash, bool forced) override;
    using UnitAppearance2D::TriggerState;
    void OnMove(Vector3 position, float speed) override;
    void OnStop() override;

    void OnWake() override;

private:
    Vector3 Up = AxisUp;  // of the camera
};
