#pragma once

#include "town/vehicles/IVehicleMoveReactor.h"

namespace Engine {
class Renderer;
}
class UnitAppearance2DCar;

// Shows a vehicle that is only two pictures. Whatever moves and turns its object, it is seen from the front or from
// behind, mirrored or not, as that object's forward axis points; so one that backs out keeps its look.
class FlatVehicle : public Component, public IVehicleMoveReactor {
    OBJECT(FlatVehicle, Component)
public:
    Ref<UnitAppearance2DCar> appearance;
    Ref<SceneObject> shadow;            // kept on the ground, and along the picture rather than the heading
    Ref<SceneObject> mount;             // turned as the picture is drawn, whatever the heading; for wheels and rotors
    std::vector<Ref<Renderer>> flanks;  // below the mount: the picture covers those on its far side
    std::vector<Ref<SceneObject>> steering;  // for each flank the wheel whose turn against the heading it shows
    bool leans = false;          // the picture and the mount tilt on the screen as the vehicle's object does
    bool turnsAlongPath = true;  // it turns its object along a Vehicle's curve; off for one that turns itself
    float fullSpeed = 2;         // units a second from which the driving clips play at their own pace

    void PathBegin(const Vehicle::PathData& data) override;
    void PathDone(const Vehicle::PathData& data) override;
    void OnMove(SceneObject* parent, Vector3 previous, Vector3 current, Quaternion rotation) override;

    void OnDisable() override { shown.reset(); }
    void OnLateFrame() override;

private:
    struct Shown {
        Vector3 place, heading;
        float speed = 0;
    };

    void TurnAlong(Vector3 way);
    void LayShadow();
    float Lean() const;
    void TurnMount(float lean);
    void Steer();

    std::optional<Shown> shown;
    Vector3 turnedAt;  // the point of the curve from which the next heading is measured
};
