#pragma once

#include "game_economy/desk/CarVehicleViewController.h"
#include "game_economy/vehicles/GroundShadows.h"

// A steered vehicle that flies and never turns. What it brings is shown flying from the one that woke last.
class SleighViewController : public CarVehicleViewController {
    OBJECT(SleighViewController, CarVehicleViewController)
public:
    static SceneObject* SleighObject() { return sleighObject; }

    void UpdatePosition(bool force) override;

    void OnWake() override;

private:
    static inline Ref<SceneObject> sleighObject;

    std::vector<Ref<SpriteRenderer>> shadows;

    GroundShadows groundShadows;
};
