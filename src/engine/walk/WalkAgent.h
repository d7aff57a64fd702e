#pragma once

#include "engine/scene/Component.h"
#include "engine/walk/WalkMesh.h"

namespace Engine {

class WalkSurface;

// Finds a way over the surface of its type and goes along it, a step a frame, before the routines run. It never moves
// its object: its owner follows NextPosition. It finds a new way whenever the surface has changed.
class WalkAgent : public Component {
    OBJECT(WalkAgent, Component)
public:
    int agentType = 0;
    float speed = 1, radius = 0.25f, height = 1;
    float stoppingDistance = 0;
    uint16_t areaMask = 0xFFFF;  // a bit for each area that it may enter
    // It steers around other agents. When they hold it up it walks through them, so that every way has an end.
    bool avoidsOthers = true;

    // In place of the surface's, from the next way on.
    void SetAreaCost(int area, float cost);
    float AreaCost(int area) const;
    // Also while it is hidden.
    std::optional<Vector3> FindNearest(Vector3 point, float within) const;

    // Forgets its way. False when the surface is farther than its height; from nearer it first steps onto that.
    bool Warp(Vector3 point);
    bool IsOnSurface() const { return onSurface; }
    // The way ends at the nearest point that can be reached. False off the surface, and for a point far from it.
    bool SetDestination(Vector3 point);
    void ResetPath();
    // A stopped agent keeps its way.
    void SetStopped(bool value) { stopped = value; }

    bool HasPath() const { return destination.has_value(); }
    // The surface has changed, and the new way is found with the next step.
    bool IsPathPending() const;
    float RemainingDistance() const { return remaining; }
    Vector3 NextPosition() const { return position; }
    // Of its last step.
    Vector3 Velocity() const { return velocity; }

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    dtQueryFilter Filter() const;
    bool Plan(WalkSurface& surface);
    float MeasureRemaining() const;
    void FollowRoute(float step);
    bool StepAside(WalkMesh& mesh, float seconds);
    std::optional<Vector3> Dodge(WalkMesh& mesh, Vector3 toward, float seconds) const;
    bool IsPatient(float seconds);

    std::array<std::optional<float>, WalkArea::Count> costs;
    Vector3 position, velocity;
    bool onSurface = false, stopped = false;

    std::optional<Vector3> destination;
    std::vector<Vector3> corners;
    size_t nextCorner = 0;
    uint64_t surfaceVersion = 0;
    float remaining = 0;
    bool hasStrayed = false;  // from the line to the next corner

    struct Progress {
        float leastRemaining = 0, heldUpFor = 0, pushesOnFor = 0;
        int timesHeldUp = 0;
    } progress;
};

}
