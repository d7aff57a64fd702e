#pragma once

#include "town/vehicles/Vehicle.h"

namespace Engine {
class ParticleSystem;
class Renderer;
}

// A car whose trips are made of parts, some of them driven backwards. At its turning point it waits until it is
// summoned. It turns its own object, steers its front wheels, and raises dust.
//
//     { "is": "Car3D", "PathIn": "#way", "Targets": [{ "TurningPoint": 1, "Parts": [
//         { "PathPoints": "#there", "Backwards": true }, { "PathPoints": "#back" } ] }] }
//
// PathIn is only for waking, at its first point, and for being put home at once, at its last.
class Car3D : public Vehicle {
    OBJECT(Car3D, Vehicle)
public:
    struct ComplexPathPart {
        RECORD(ComplexPathPart)

        Ref<BezierPath> PathPoints;
        bool Backwards = false;
        bool CustomParams = false;  // the next three count; else it is driven as the car itself is
        EaseType CustomEasingFunction = EaseType::Linear;
        float CustomSpeed = 5;
        bool NewCource = false;  // it sets out in the direction in which the car stands

        SharedPath PathCurve;  // sampled when the trip is first driven
    };
    struct ComplexPath {
        RECORD(ComplexPath)

        bool IsDrivable() const;
        void Init();

        std::string Name;  // in any case of letters
        std::vector<ComplexPathPart> Parts;
        bool instantReturn = false;  // it doesn't wait at the turning point
        int TurningPoint = 0;        // the first part of the way back
    };

    // It turns back.
    Event<> OnGoingBack;

    bool isReverced() const { return reversedPart; }
    float GetPathSpeed(const ComplexPathPart& part) const {
        return part.CustomParams ? part.CustomSpeed : defaultSpeed;
    }
    // Whole seconds until the trip ends, roughly.
    int TimeComeIn() const;

    // On the first trip, and only when it is at home.
    void Send() override;
    using Vehicle::Send;
    // On the trip of that name, else on the first one; from wherever it is.
    void Send(std::string_view target) override;
    // Home from the turning point, unless it is there.
    void Summon() override;
    // Drives the present part anew, and doesn't wait any more.
    void SummonBack();
    void SummonInstant() override;
    void SpeedUp(float customSpeed) override;
    void PutInPark();

    void OnWake() override;

protected:
    using Vehicle::OnMove;
    Routine StartPathPrepareRoutine(SharedPath data) override;
    void OnPathBegin(const PathData& data) override;
    void OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Quaternion rotation) override;
    void OnAway() override;
    void OnReturn() override;

private:
    using Vehicle::Set;
    void Set(const ComplexPathPart& part);
    bool IsPart(int index) const { return CurrentTarget && index >= 0 && index < int(CurrentTarget->Parts.size()); }
    void DriveHome();
    void SetGoingBack();
    void SetReturned();
    void DisableParticles();
    void SteerWheels(Vector3 way);
    void SetOrder(int order);

    std::vector<ComplexPath> Targets;
    Ref<BezierPath> PathDepart;  // it parks at its first point
    Ref<BezierPath> PathArrive;  // when there is one, the way back is driven evenly
    std::vector<Ref<SceneObject>> FrontWheels;
    std::vector<Ref<ParticleSystem>> WheelParticles;
    std::vector<Ref<Renderer>> Renderers;  // of the body

    float defaultSpeed = 0;
    ComplexPath* CurrentTarget = nullptr;  // one of Targets, which never change
    int partIndex = -1;                    // -1 at home
    bool reversedPart = false, IsCarSpeedUp = false, makeWaiting = false, pathBeginCalled = false;
    bool isInTurningPoint = true;
    Vector3 speedVector, lookVector;  // of a step, and where the nose points; smoothed
    Vector3 lookVectorOffset;         // a clip may turn the car away from its way; degrees
    RoutineHandle particleDisableRoutine;
};
