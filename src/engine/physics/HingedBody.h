#pragma once

#include "engine/scene/Component.h"

namespace Engine {

// A disc on a hinge with a motor: in each physics step it turns its object about its own z axis. Angles are degrees,
// counterclockwise. It is at rest whenever it is enabled.
class HingedBody : public Component {
    OBJECT(HingedBody, Component)
public:
    HingedBody();
    ~HingedBody() override;

    float Rotation() const;
    // At once; it goes on turning as before.
    void MoveRotation(float degrees);

    // A second; 0 while it is disabled, when setting it does nothing.
    float AngularSpeed() const;
    void SetAngularSpeed(float value);

    // It drives the body towards that speed, as fast as its torque allows, until it is switched off.
    void StartMotor(float speed);
    void StopMotor();

    void OnEnable() override;
    void OnPhysics() override;
    void OnDisable() override;

private:
    struct Hinge;

    float mass = 1;
    float angularDrag = 0.05f;  // the share of its speed that it loses in a second
    float maxMotorTorque = 10;

    std::unique_ptr<Hinge> hinge;  // while it is enabled
};

}
