/*
 * Turns an object about its z axis with a Box2D hinge and motor. OnEnable builds the hinge from
 * the fields, so later changes to mass, drag or torque count only from the next enabling;
 * OnPhysics steps it and writes the angle back. Callers use degrees, Box2D radians.
 */
#include "engine/physics/HingedBody.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

#include <box2d/box2d.h>

namespace Engine {

FIELDS(HingedBody, mass, angularDrag, maxMotorTorque)

// A world of its own: nothing that hangs on a hinge meets another.
struct HingedBody::Hinge {
    // Owns the body and the joint, so destroying the world frees both and the pointers need no
    // cleanup.
    b2World world{{0, 0}};
    b2Body* body = nullptr;
    b2RevoluteJoint* joint = nullptr;
};

HingedBody::HingedBody() = default;
HingedBody::~HingedBody() = default;

void HingedBody::OnEnable() {
    hinge = std::make_unique<Hinge>();
    b2BodyDef disc;
    disc.type = b2_dynamicBody;
    disc.angle = glm::radians(Rotation());
    disc.angularDamping = angularDrag;
    disc.allowSleep = false;  // it would fall asleep while it still turns slowly
    hinge->body = hinge->world.CreateBody(&disc);
    // The last value is the rotational inertia of a solid disc, mass times radius squared over 2:
    // a mass of 4 gives 2.
    const b2MassData discOfRadius1{mass, {0, 0}, mass / 2};
    hinge->body->SetMassData(&discOfRadius1);

    const b2BodyDef fixed;
    b2RevoluteJointDef axle;
    axle.Initialize(hinge->world.CreateBody(&fixed), hinge->body, {0, 0});
    axle.maxMotorTorque = maxMotorTorque;
    hinge->joint = static_cast<b2RevoluteJoint*>(hinge->world.CreateJoint(&axle));
}

void HingedBody::OnDisable() { hinge.reset(); }

void HingedBody::OnPhysics() {
    // At rest without a motor nothing can turn it, so the step and the write to the object are
    // skipped.
    if (!hinge->joint->IsMotorEnabled() && hinge->body->GetAngularVelocity() == 0) return;
    constexpr int velocityRounds = 8, positionRounds = 3;
    hinge->world.Step(Clock::PhysicsStep, velocityRounds, positionRounds);
    // Sets x and y to 0, so a tilt about those axes doesn't survive a step.
    GetObject().SetLocalEuler({0, 0, glm::degrees(hinge->body->GetAngle())});
}

float HingedBody::Rotation() const { return GetObject().LocalEuler().z; }

void HingedBody::MoveRotation(float degrees) {
    // The body must turn too, or the next step would write its old angle back. Its angular speed
    // is kept.
    if (hinge) hinge->body->SetTransform({0, 0}, glm::radians(degrees));
    GetObject().SetLocalEuler({0, 0, degrees});
}

float HingedBody::AngularSpeed() const { return hinge ? glm::degrees(hinge->body->GetAngularVelocity()) : 0; }

void HingedBody::SetAngularSpeed(float value) {
    if (hinge) hinge->body->SetAngularVelocity(glm::radians(value));
}

void HingedBody::StartMotor(float speed) {
    // While disabled there is no joint, and the request is dropped rather than remembered for
    // OnEnable.
    if (!hinge) return;
    hinge->joint->SetMotorSpeed(glm::radians(speed));
    hinge->joint->EnableMotor(true);
}

void HingedBody::StopMotor() {
    if (hinge) hinge->joint->EnableMotor(false);
}

}
