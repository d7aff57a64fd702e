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
    WalkAgent();
    ~WalkAgent() override;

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
    struct Route;

    dtQueryFilter Filter() const;
    bool Plan(WalkSurface& surface);
    void FindCorners(WalkMesh& mesh);
    void Advance(WalkMesh& mesh, float seconds);
    void MoveTo(WalkMesh& mesh, Vector3 point);
    std::optional<Vector3> Dodge(WalkMesh& mesh, float seconds);
    bool IsPatient(float seconds);

    std::array<std::optional<float>, WalkArea::Count> costs;
    std::unique_ptr<Route> route;  // from its first way on
    std::optional<Vector3> destination;
    Vector3 position, velocity;
    float remaining = 0;
    bool onSurface = false, stopped = false;

    float leastRemaining = 0, heldUpFor = 0, pushesOnFor = 0;
};

}
