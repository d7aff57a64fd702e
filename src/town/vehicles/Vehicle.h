#pragma once

#include "engine/anim/Easing.h"
#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class BoxCollider;
}
class BezierPath;
class IVehicleMoveReactor;

// A building's transport: it is sent out along a curve, turns round out of sight, and comes back along another.
// It wakes at the far end of its way in, and is not available until it has been summoned. Its paths are sampled then,
// in the world's coordinates. It only moves its object; turning that is left to derived classes and to reactors.
class Vehicle : public Component, public IEntityView {
    OBJECT(Vehicle, Component)
public:
    struct PathData {
        explicit PathData(std::span<const Ref<SceneObject>> nodes);
        // Without the pass the points are taken as control points.
        PathData(std::span<const Vector3> points, bool bezierPass);

        Vector3 GetAtPos(float position) const;
        Quaternion RotationAt(float position) const;
        // The edges are the stretches to the two outer control points, which the curve never reaches.
        float CalculateLength(bool skipEdges) const;
        // About the vertical axis.
        void Rotate(float angle);

        std::vector<Vector3> Path;         // control points
        std::vector<Quaternion> Rotation;  // one for each of them
        float Length = 0;                  // in straight lines from node to node
        bool IsReversed = false;           // it is driven from its end to its start
    };
    // Caches, trips and the running routine hold the same one. Null is a path that was not prepared.
    using SharedPath = std::shared_ptr<PathData>;
    using Easing = std::function<float(float start, float end, float progress)>;

    Ref<BezierPath> PathIn;
    Ref<BezierPath> PathOut;      // else PathIn, backwards
    Ref<BezierPath> PathSpeedUp;  // else PathIn
    Ref<BezierPath> PathFirst;
    float SpeedNormal = 5, SpeedFast = 5;     // units a second
    float kInertial = 0;                      // how far the future point lies ahead, in thirtieths of a second
    std::vector<Ref<BoxCollider>> Colliders;  // off while it travels; where data names none, all at and below it

    Event<> OnReturnEvent;
    // The first of each class that woke.
    static inline std::map<const TypeInfo*, Ref<Vehicle>> Vehicles;

    EntityBase* Owner() const;
    // It stands at its building, ready to be sent.
    bool Available() const { return available; }
    // Only derived vehicles ever set it.
    bool IsMoving() const { return isMoving; }
    bool IsSpeedUp() const { return isSpeedUp; }
    // The present path leads away, or the last one did.
    bool IsGoingOut() const { return isGoingOut; }
    void SetOwner(EntityBase* value);
    void SetAvailable(bool value) { available = value; }
    void SetIsMoving(bool value) { isMoving = value; }
    void SetIsSpeedUp(bool value) { isSpeedUp = value; }
    void SetIsGoingOut(bool value) { isGoingOut = value; }

    void Init(EntityBase* entity, EntityData& kind) override;
    virtual void PlayFirstAppearance();
    // Only when it is available.
    virtual void Send();
    virtual void Send(Vector3 /*target*/) { Send(); }
    virtual void Send(std::string_view /*target*/) { Send(); }
    // Only when it is not: the way back begins at its first point, wherever the vehicle is.
    virtual void Summon();
    // A running path goes on, and no return is reported.
    virtual void SummonInstant();
    virtual void SpeedUp(float customSpeed);
    // Replaces the running path, which is then never done.
    virtual void Set(SharedPath data);

    // Slow at the building's end, with a quarter of even motion.
    float EaseFunc(float start, float end, float progress) const;
    static Quaternion Interp(const SceneObject& a, const SceneObject& b, float amount);
    static Quaternion Interp(Quaternion a, Quaternion b, float amount) { return Slerp(a, b, amount); }

    void OnLoaded() override;
    void OnWake() override;
    void OnDestroy() override;

protected:
    // The vehicle stands until this has ended.
    virtual Routine StartPathPrepareRoutine(SharedPath data);
    virtual void OnPathBegin(const PathData&) {}
    // `previous` is where the object stood; `current` is the point of the curve, which it has nearly reached.
    virtual void OnMove(SceneObject& /*moved*/, Vector3 /*previous*/, Vector3 /*current*/, Quaternion /*rotation*/) {}
    virtual void OnMove(SceneObject& moved, Vector3 previous, Vector3 current, Vector3 future, Quaternion rotation);
    // These two may start the next path, or destroy the vehicle.
    virtual void OnAway();
    virtual void OnReturn() { OnReturnEvent(); }

    void PathBegin(const PathData& data);
    void PathDone(const PathData& data);
    Routine PathMoveRoutine(SharedPath data);
    Routine RotateTowardPathRoutine(SharedPath data, bool instant);
    void EnableColliders(bool enabled);

    // Values for PathEasing: a standard curve, and EaseFunc.
    static Easing EasingOf(EaseType type);
    Easing OwnEasing() const;

    Easing PathEasing = EasingOf(EaseType::EaseInOutSine);
    SharedPath PathInCache, PathOutCache, PathSpeedUpCache;
    std::vector<Ref<IVehicleMoveReactor>> Reactors;
    RoutineHandle pathRoutine;

private:
    template <class Call> void TellReactors(Call&& call);

    Ref<EntityBase> owner;
    bool available = false, isMoving = false, isSpeedUp = false, isGoingOut = false;
    uint32_t pathsBegun = 0;
};
