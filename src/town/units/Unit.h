#pragma once

#include "engine/scene/Pool.h"
#include "presentation/behaviours/IDisableInGUI.h"
#include "state/entities/IEntityView.h"
#include "town/units/UnitPathPosition.h"

class Area;
class BezierPath;
class EntityView;
class UnitAppearance;

// Makes its object walk, in legs with pauses between them. It saves nothing: its entity decides where it goes.
class Unit : public Component, public IEarlyEntityView, public IEntityView, public IDisableInGUI, public ISpawnable {
    OBJECT(Unit, Component)
public:
    using UnitList = std::vector<Ref<Unit>>;
    using DestinationSource = std::function<std::optional<Vector3>()>;
    static constexpr float MoveStopThreshold = 0.2f;

    float Speed = 1;                       // units a second
    float Size = 0.5f;                     // its diameter
    float WaitMin = 1.5f, WaitMax = 4.5f;  // seconds between two legs

    // At the start of each leg, with its destination. OnStart is every component's own hook.
    Event<Unit&, Vector3> OnStartEvent;
    // At the end of each leg, and when a movement is stopped. So the last arrival raises it twice, and a movement that
    // a subscriber begins the first time is stopped by the second.
    Event<Unit&> OnStop;
    // For the subscribers of OnStop. Over: the movement has run out or was stopped. Replaced: another begins now.
    enum class StopCause : uint8_t { LegEnded, Over, Replaced };
    StopCause LastStop() const { return lastStop; }

    void InitEarly(EntityBase* entity, EntityData& kind) override;
    void Init(EntityBase* entity, EntityData& kind) override;
    virtual void InitEarly() {}
    virtual void Init();

    UnitAppearance* Appearance() const;
    EntityView* View() const;
    // The direction of its step; zero while it stands.
    Vector3 MoveVector() const { return moveVector; }
    // Not in the pauses between legs, during which the routine is still active.
    bool IsMoving() const { return isMoving; }
    bool IsMoveRoutineActive() const { return moveRoutine.IsRunning(); }
    UnitPathPosition* UsedPoint() const { return usedPoint; }
    void SetUsedPoint(UnitPathPosition* point);

    // A paused unit holds its position, and goes on afterwards.
    bool IsPaused() const { return isPaused; }
    virtual void SetIsPaused(bool value) { isPaused = value; }
    void Pause(float seconds);

    // Each of these stops what the unit did, and begins in the next frame. They are false while the unit isn't active
    // and enabled, and for nothing to walk to.
    // The source is asked at the start and after every arrival, until it gives nothing.
    virtual bool Move(DestinationSource getDestination);
    virtual bool Move(Vector3 point);
    virtual bool Move(std::span<const Vector3> points);
    // Along a smooth curve through the nodes, which may lead through the air. No start event is raised.
    virtual bool Move(const BezierPath& path);
    // These wander until they are stopped. With isLocal each point is first carried into the parent's space.
    virtual bool MoveAround(Vector3 center, Vector2 area, bool isLocal);
    virtual bool MoveAroundGlobal(Vector3 center, Vector2 area) { return MoveAround(center, area, true); }
    // To places of the area where it can be seen. Without one each leg draws an open area, or else any.
    virtual bool MoveAround(Area* area);
    virtual bool MoveAroundGlobal(Area* area) { return MoveAround(area); }
    // Without a graph it stays inside the first waypoint, and without that near where it stands.
    virtual bool MoveAround(const UnitPath* pathData, UnitPathPosition* firstPoint);
    // Silent when no movement is under way.
    virtual void Stop();

    virtual void MoveStart(Vector3 destination);
    // One frame of a leg; true when that is over.
    virtual bool MoveStep(Vector3 destination, float speed);
    virtual void MoveStop();

    // Those whose places it keeps clear of; the list is live.
    virtual const UnitList* GetOthers() const { return nullptr; }
    bool IsPositionFree(Vector3 destination) const { return IsPositionFree(destination, GetOthers()); }
    bool IsPositionFree(Vector3 destination, const UnitList* others) const;
    // The distance to somebody in its way, if any. While that doesn't grow, a leg between waypoints is given up.
    virtual std::optional<float> DoLocalAvoidance(const UnitList* /*others*/) { return {}; }
    std::optional<float> DoLocalAvoidance() { return DoLocalAvoidance(GetOthers()); }

    // A pause that ends with a loop of the current animation. Each second of it becomes one loop.
    float GetRandomWaitTime() const;
    float GetRandomWaitTime(float waitTime) const;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    // What its last user has changed goes back to how it woke.
    void OnDespawned() override;

protected:
    Vector3 Position() const { return GetObject().Position(); }

    Vector3 moveVector;

private:
    // Tells for how long a leg has been blocked.
    struct Patience {
        float failTimer = 0, previous = INFINITY;
        bool RunsOut(std::optional<float> distance);
    };

    void InitIfNeeded();
    bool Begin(Routine routine);
    bool Refuse() { return Stop(), false; }
    Routine WalkLegs(DestinationSource getDestination);
    Routine WalkCurve(Ref<const BezierPath> path);
    Routine Wander(UnitPath graph, Ref<UnitPathPosition> firstPoint);
    Routine EndPauseAfter(float seconds);
    Vector3 DrawFreePoint(const UnitPathPosition& waypoint, const UnitList* others) const;
    // Gives the seconds more to wait.
    float PlayStateOf(const UnitPathPosition& waypoint);

    Ref<UnitAppearance> appearance;  // else the one beside it, or a new flat one

    Ref<EntityView> view;
    Ref<UnitPathPosition> usedPoint;
    RoutineHandle moveRoutine, pauseRoutine;
    // Counts the movements that began and ended. By it a routine learns that a subscriber has replaced it.
    uint32_t movement = 0;
    // Outlasts the routine when the object is hidden, so that the stop is still announced.
    bool hasMovement = false;
    StopCause comingStop = StopCause::LegEnded, lastStop = StopCause::Over;
    float authoredSpeed = 1;
    bool isInitialized = false, isMoving = false, isPaused = false, isAnnouncingStop = false;
};
