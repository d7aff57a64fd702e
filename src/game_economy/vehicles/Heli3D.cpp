/*
 * Gives Vehicle's flights turning rotors, dust, an engine sound and a body that leans with its
 * motion. StartPathPrepareRoutine spins the rotors up before the flight, OnMove sets the attitude
 * during it, and OnReturn lets DisablePropellers wind them down. OnWake records the full speeds
 * and emission rates that TurnPropellers scales, so it has to run before the rotors are first
 * turned. Spinning up first stops a winding down, as both set the same rotors.
 */
#include "game_economy/vehicles/Heli3D.h"

#include "camera/sound/Sound.h"
#include "core/time/Delay.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "game_economy/board/EntityBoard.h"
#include "presentation/behaviours/BezierPath.h"
#include "presentation/behaviours/Rotator3D.h"

FIELDS(Heli3D::PropellerSettings, Rotator, Particles)
FIELDS(Heli3D, propellers, audioClip, useSpeedPitch, useSpeedBank, kPitch, kBank, pitchApproximation, bankApproximation,
       lookApproximation, startFreeze)

static Vector3 Level(Vector3 way) { return Normalized({way.x, 0, way.z}); }

EntityBoard* Heli3D::Port() const { return dynamic_cast<EntityBoard*>(Owner()); }

void Heli3D::Init(EntityBase* entity, EntityData& kind) {
    Vehicle::Init(entity, kind);
    EntityBoard* port = Port();
    if (!port) return;
    // At a port that isn't repaired the helicopter stays hidden until OnRepaired calls Show.
    GetObject().SetActive(port->IsRepaired());
    if (!port->IsRepaired()) port->OnRepaired.AddOnce<&Heli3D::Show>(this);
}

void Heli3D::OnWake() {
    Vehicle::OnWake();
    for (PropellerSettings& rotor : propellers | std::views::reverse) {
        if (rotor.Rotator) rotor.RotationFullSpeed = rotor.Rotator->RotationSpeed;
        if (!rotor.Particles) continue;
        rotor.emissionRate = rotor.Particles->EmissionRate();
        rotor.Particles->Stop();
        rotor.Particles->Clear();
    }
    EnableRotators(false);
    ShowParticles(false);
}

void Heli3D::OnDestroy() {
    Vehicle::OnDestroy();
    StopSound();
    Delay::RemoveQueue(this);
}

// The engine's sound

void Heli3D::StartSound() { Sound::Play(audioClip); }
void Heli3D::StopSound() { Sound::Stop(audioClip); }

void Heli3D::OnPathBegin(const PathData&) {
    constexpr int secondsOut = 3, secondsBack = 5;
    // The start is delayed, so it checks again: a helicopter that is home by then stays silent.
    auto start = [this] {
        if (!Available()) StartSound();
    };
    Delay::CallInQueueLate({this, start}, this, IsGoingOut() ? secondsOut : secondsBack);
    if (!std::exchange(pathBeginCalled, true)) bankVector = {};
}

// A short flight is over before its sound has begun.
void Heli3D::OnReturn() {
    Delay::RemoveQueue(this);
    Vehicle::OnReturn();
    StopSound();
    StartRoutine(particleDisableRoutine, DisablePropellers());
}

void Heli3D::SummonInstant() {
    StopAllRoutines();
    Vehicle::SummonInstant();
    if (PathOut && PathOut->Count() > 0 && PathOut->Nodes[0]) GetObject().SetRotation(PathOut->Nodes[0]->Rotation());
    // This comes after StopAllRoutines, which would otherwise also end the winding down that
    // OnReturn starts.
    OnReturn();
}

int Heli3D::TimeInWay() const {
    constexpr int preparing = 5;
    float length = 0;
    for (const BezierPath* path : {PathOut.Get(), PathIn.Get()})
        for (int i = 0; path && i + 1 < path->Count() - 1; ++i) length += glm::distance((*path)[i], (*path)[i + 1]);
    // A length of 120 at a speed of 10 gives 12 seconds, and 17 with the preparation.
    return RoundTo(length / SpeedNormal) + preparing;
}

// Rotors

void Heli3D::TurnPropellers(float share) {
    for (const PropellerSettings& rotor : propellers) {
        if (rotor.Rotator) rotor.Rotator->RotationSpeed = rotor.RotationFullSpeed * share;
        if (rotor.Particles) rotor.Particles->SetEmissionRate(rotor.emissionRate * share);
    }
}

void Heli3D::EnableRotators(bool enabled) {
    for (const PropellerSettings& rotor : propellers)
        if (rotor.Rotator) rotor.Rotator->SetEnabled(enabled);
}

void Heli3D::ShowParticles(bool shown) {
    for (const PropellerSettings& rotor : propellers) {
        if (!rotor.Particles) continue;
        rotor.Particles->GetObject().SetActive(shown);
        if (shown) rotor.Particles->Play();
    }
}

Routine Heli3D::StartPathPrepareRoutine(SharedPath data) {
    constexpr float firstShare = 0.3f, slowness = 10, seconds = 2.7f;
    particleDisableRoutine.Stop();
    firstStep = 2;
    TurnPropellers(firstShare);
    EnableRotators(true);
    ShowParticles(true);
    for (float time = 0; time < seconds;) {
        co_await NextFrame();
        time += Clock::Delta();
        // The share climbs from 0.3 by a tenth each second, to about 0.57 after 2.7 seconds; then
        // the rotors go straight to full speed.
        TurnPropellers(time / slowness + firstShare);
    }
    TurnPropellers(1);

    Routine standing = Vehicle::StartPathPrepareRoutine(std::move(data));
    do co_await standing.Waiting();
    while (standing.Step());
    lookVector = GetObject().Forward();
}

Routine Heli3D::DisablePropellers() {
    constexpr float slowness = 3, seconds = 2.9f, lastDust = 0.5f;
    for (float time = 0; time < seconds;) {
        co_await NextFrame();
        time += Clock::Delta();
        // At 2.9 seconds about 0.03 is left. A long last frame can carry time past 3, where the
        // share would turn negative without the limit.
        TurnPropellers(std::max(0.f, 1 - time / slowness));
    }
    EnableRotators(false);
    for (const PropellerSettings& rotor : propellers)
        if (rotor.Particles) rotor.Particles->Stop();
    // The last particles get half a second to fade before their objects are switched off.
    co_await Seconds(lastDust);
    ShowParticles(false);
}

// Attitude

void Heli3D::OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Vector3 future, Quaternion) {
    constexpr int frozenUntil = -300;
    constexpr float bankWeight = 1000;
    Vector3 step = current - previous, ahead = future - current;
    // At the end of the path there is no way ahead, so the body levels out along its last step.
    if (SamePosition(current, future)) {
        bankVector = pitchVector = {};
        lookVector = Level(step);
    } else {
        // firstStep starts at 2 and falls by one a call, so with startFreeze the first 302 calls
        // are frozen: no pitch or bank, and a slower turn.
        bool isActive = firstStep-- <= frozenUntil || !startFreeze;
        float length = glm::length(step), pace = std::sqrt(length);
        // For steps shorter than 1 the root is the larger: a step of 0.04 gives a pace of 0.2, so
        // the nose turns five times as fast once active.
        lookVector = Lerp(lookVector, Level(ahead), (isActive ? pace : length) * lookApproximation);

        // speedVector still holds the step ahead from the last call. Slowing from 0.5 to 0.3 gives
        // 0.2 upwards, which raises the nose if kPitch is positive; gaining speed lowers it.
        Vector3 slowing = -AxisUp * (glm::length(ahead) - glm::length(speedVector));
        pitchVector = isActive && useSpeedPitch ? Lerp(pitchVector, slowing, pitchApproximation) : Vector3();
        Vector3 turning = AxisRight * (Normalized(ahead) - Normalized(speedVector)).x;
        bankVector =
            isActive && useSpeedBank ? Lerp(bankVector, turning, pace * bankApproximation * bankWeight) : Vector3();
        speedVector = ahead;
    }
    Vector3 heading = Normalized(lookVector + pitchVector * kPitch);
    // Pitch works through the forward direction and bank through the up direction; without a
    // heading the rotation is kept.
    if (heading != Vector3()) moved.SetLocalRotation(LookRotation(heading, Normalized(AxisUp + bankVector * kBank)));
}
