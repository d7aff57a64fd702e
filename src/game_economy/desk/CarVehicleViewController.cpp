/*
 * Turns the movement of a vehicle, as the base class reports it, into what is seen: body, wheels,
 * dust, driving mode and the animators' flag for speed. UpdatePosition does this step by step,
 * blending each rotation a little further towards its goal. A forced update and StopPath bring the
 * look to rest instead, with Stay as the mode and no dust.
 */
#include "game_economy/desk/CarVehicleViewController.h"

#include "engine/anim/Animator.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "presentation/switching/ModeSwitcher.h"

FIELDS(CarVehicleViewController, particleShow, wheels, wheelsParticles, _modeSwitcher, accelerateShow, breakShow,
       slowly, wheelSlowly, approxDirSpeed, wheelKAcceleration, fastSpeed, animators, isFastFlag)

static Quaternion Blend(Quaternion from, Quaternion to, float share) {
    // A quaternion and its negative are the same rotation; the flip makes the blend take the
    // shorter way round.
    if (glm::dot(from, to) < 0) to = -to;
    // A share of 0.05 covers a twentieth of what is left in each step, so after 14 steps roughly
    // half of a small turn remains.
    return glm::normalize(from * (1 - Clamp01(share)) + to * Clamp01(share));
}

void CarVehicleViewController::OnWake() {
    Base::OnWake();
    // An empty entry gets a rotation as well, so that both lists keep the same indexes for
    // SteerWheels.
    for (SceneObject* wheel : wheels) baseWheelAngles.push_back(wheel ? wheel->Rotation() : Quaternion(1, 0, 0, 0));
    isFastName = NameHash(isFastFlag);
}

CarVehicleViewController::Modes CarVehicleViewController::Mode() const {
    // Without a switcher, or with a negative mode in it, the vehicle counts as staying.
    return Modes(_modeSwitcher ? std::max(0, _modeSwitcher->Mode()) : 0);
}

// The same mode again would go through all of its entries, in every step.
void CarVehicleViewController::SetMode(Modes value) {
    if (_modeSwitcher && _modeSwitcher->Mode() != int(value)) _modeSwitcher->SetMode(value);
}

void CarVehicleViewController::StopPath(VehiclePath* finished) {
    if (std::exchange(isParticle, false)) StopWheelParticles();
    Base::StopPath(finished);
    SetMode(Modes::Stay);
}

void CarVehicleViewController::StopWheelParticles() {
    for (ParticleSystem* dust : wheelsParticles)
        if (dust) dust->Stop();
}

void CarVehicleViewController::UpdatePosition(bool force) {
    if (isSimulate) return;
    // A jump is not blended: the base sets the place, and the dust is stopped even if isParticle
    // was false.
    if (force) {
        Base::UpdatePosition(true);
        isParticle = false;
        SetMode(Modes::Stay);
        return StopWheelParticles();
    }

    GetObject().SetPosition(Pos());
    const Vector3 heading = Lerp(Direction(), Speed(), approxDirSpeed);
    GetObject().SetRotation(Blend(GetObject().Rotation(), LookRotation(heading), slowly));
    SteerWheels();
    if (!isMove) return SetMode(Modes::Stay);
    SetMode(DrivingMode());

    // The particles are told just when the threshold is crossed, not in each step. At a threshold
    // of 15, a speed of 16 raises dust and 15 ends it.
    if (const bool isDusty = glm::length(Speed()) > particleShow; isDusty != isParticle) {
        isParticle = isDusty;
        if (!isDusty) StopWheelParticles();
        else
            for (ParticleSystem* dust : wheelsParticles)
                if (dust) dust->Play();
    }
    TellWhetherFast();
}

void CarVehicleViewController::SteerWheels() {
    constexpr float leastSpeed = 0.01f, leastLead = 0.1f;
    const Vector3 way = Lerp(Speed(), Direction(), 0.5f), push = Acceleration() * wheelKAcceleration;
    // The sum below is at least as long as the way minus the push, so this keeps its length above
    // 0.1 and gives LookRotation a real direction. A way of 1 with a push of 0.95 leaves 0.05, and
    // the wheels stay as they are.
    if (glm::length(Speed()) <= leastSpeed || glm::length(way) - glm::length(push) <= leastLead) return;
    // In reverse the way is turned about, or the wheels would swing round to face backwards:
    // heading +z at a speed of -3 gives a way of -1, which becomes +1.
    const float gear = glm::dot(way, Direction()) < 0 ? -1.f : 1.f;
    const Quaternion steered = LookRotation(way * gear + push);
    for (size_t i = 0; i < wheels.size(); ++i)
        if (SceneObject* wheel = wheels[i])
            wheel->SetRotation(Blend(wheel->Rotation(), steered * baseWheelAngles[i], wheelSlowly));
}

CarVehicleViewController::Modes CarVehicleViewController::DrivingMode() const {
    const float change = std::abs(glm::dot(Acceleration(), Direction()));
    if (breakShow < -change) return Modes::Break;
    return change > accelerateShow ? Modes::Accelerate : Modes::Move;
}

void CarVehicleViewController::TellWhetherFast() {
    const bool isFast = fastSpeed <= glm::length(Speed());
    for (Animator* animator : animators)
        if (animator) animator->SetBool(isFastName, isFast);
}
