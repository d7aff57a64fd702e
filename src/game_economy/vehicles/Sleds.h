#pragma once

#include "game_economy/vehicles/GroundShadows.h"
#include "town/vehicles/Vehicle.h"

namespace Engine {
class Animator;
}
class UnitAppearance2D;

// A sleigh that flies, drawn by reindeer. They walk or run as it flies slowly or fast; the border is at some 6 units a
// second. Its shadows stay on the ground and fade with its height.
class Sleds : public Vehicle {
    OBJECT(Sleds, Vehicle)
public:
    void SetStayAnim();

    void OnWake() override;

protected:
    using Vehicle::OnMove;
    Routine StartPathPrepareRoutine(SharedPath data) override;
    void OnPathBegin(const PathData&) override { speedSaved = 0; }
    void OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Quaternion rotation) override;
    void OnReturn() override;

private:
    void ShowGait(bool fast);

    Ref<Animator> animator;
    std::vector<Ref<UnitAppearance2D>> Reindeers;
    std::vector<Ref<SpriteRenderer>> Shadows;

    GroundShadows groundShadows;
    float speedSaved = 0;  // the square of a step's length by its time, smoothed
};
