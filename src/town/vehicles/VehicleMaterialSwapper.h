/*
 * Switches to the moving material when a path begins and to the idle one when it is done.
 */
#pragma once

#include "town/vehicles/IVehicleMoveReactor.h"

namespace Engine {
class Material;
class SpriteRenderer;
}

// Shows some pictures of a vehicle in another material while it travels.
class VehicleMaterialSwapper : public Component, public IVehicleMoveReactor {
    OBJECT(VehicleMaterialSwapper, Component)
public:
    void PathBegin(const Vehicle::PathData&) override { Show(MaterialMoving); }
    // A path that is replaced under way is never done, so the moving material then stays until a
    // later path ends.
    void PathDone(const Vehicle::PathData&) override { Show(MaterialIdle); }
    void OnMove(SceneObject*, Vector3, Vector3, Quaternion) override {}

private:
    void Show(Material* material);

    Ref<Material> MaterialMoving, MaterialIdle;
    std::vector<Ref<SpriteRenderer>> Renderers;
};
