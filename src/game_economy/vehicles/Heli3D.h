#pragma once

#include "town/vehicles/Vehicle.h"

namespace Engine {
class ParticleSystem;
}
class EntityBoard;
class Rotator3D;

// An order board's helicopter, which is there once the board is. Its rotors gather speed before it lifts off and run
// down after it has landed; in the air it leans as it speeds up, slows and turns. It needs a PathOut.
class Heli3D : public Vehicle {
    OBJECT(Heli3D, Vehicle)
public:
    struct PropellerSettings {
        RECORD(PropellerSettings)

        Ref<Rotator3D> Rotator;         // as fast as in full flight
        Ref<ParticleSystem> Particles;  // likewise, if it stirs the air

        Vector3 RotationFullSpeed;
        float emissionRate = 0;
    };

    // None when it serves something else.
    EntityBoard* Port() const;
    // Whole seconds of a whole flight, roughly.
    int TimeInWay() const;
    void StartSound();
    void StopSound();

    void Init(EntityBase* entity, EntityData& kind) override;
    void SummonInstant() override;

    void OnWake() override;
    void OnDestroy() override;

protected:
    using Vehicle::OnMove;
    Routine StartPathPrepareRoutine(SharedPath data) override;
    void OnPathBegin(const PathData& data) override;
    void OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Vector3 future, Quaternion rotation) override;
    void OnReturn() override;

private:
    void Show() { GetObject().SetActive(true); }
    // A share of the full speed, for all rotors and the wind below them.
    void TurnPropellers(float share);
    void EnableRotators(bool enabled);
    void ShowParticles(bool shown);
    Routine DisablePropellers();

    std::vector<PropellerSettings> propellers;
    std::string audioClip;
    bool useSpeedPitch = true, useSpeedBank = true;
    float kPitch = 0.01f, kBank = 5;
    float pitchApproximation = 0.05f, bankApproximation = 0.05f, lookApproximation = 0.35f;
    bool startFreeze = true;  // it doesn't lean in the first 302 steps of a flight

    int firstStep = 0;
    bool pathBeginCalled = false;
    Vector3 speedVector, bankVector, pitchVector, lookVector;
    RoutineHandle particleDisableRoutine;
};
