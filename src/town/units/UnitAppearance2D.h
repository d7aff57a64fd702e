#pragma once

#include "town/units/UnitAppearance.h"

// A flat character, drawn looking to the left. It is mirrored when it has steadily walked to the right.
class UnitAppearance2D : public UnitAppearance {
    OBJECT(UnitAppearance2D, UnitAppearance)
public:
    bool Reverted() const override { return GetScalingNode().LocalScale().x < 0; }
    void SetReverted(bool value) override;
    void TurnToward(Vector3 position) override;
    void OnMove(Vector3 position, float speed) override;
    void OnStop() override;

    void OnWake() override;

protected:
    Vector3 Right = AxisRight;  // of the camera

private:
    float dirSaved = 0;  // the side to which it walks, smoothed
};
