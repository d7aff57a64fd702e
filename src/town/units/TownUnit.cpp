/*
 * Lets an agent plan the way of a unit while the unit still moves its own object. A leg begins by
 * putting the agent where the unit is and giving it the destination, each step follows the agent's
 * next position, and the end of the leg clears its path. Whether the agent leads is settled for
 * each leg, and checked again in each step.
 */
#include "town/units/TownUnit.h"

#include "engine/object/Fields.h"
#include "engine/walk/WalkAgent.h"

FIELDS(TownUnit, MoveAroundWithNavigator, IncludeInAvoidanceList)

void TownUnit::InitEarly() {
    // Only the first time: a pooled view may come back with its avoidance switched off.
    if (!navAgent) {
        navAgent = &GetObject().GetOrAddComponent<WalkAgent>();
        originalObstacleAvoidance = navAgent->avoidsOthers;
    }
    navAgent->speed = Speed;
    navAgent->radius = Size * 0.5f;
    if (auto nearest = navAgent->FindNearest(Position(), navAgent->height * 2)) GetObject().SetPosition(*nearest);
}

void TownUnit::OnWake() {
    authoredNavigator = MoveAroundWithNavigator;
    Unit::OnWake();
}

void TownUnit::OnDespawned() {
    Unit::OnDespawned();
    MoveAroundWithNavigator = authoredNavigator;
    SetLocalAvoidaneDisabled(false);
}

void TownUnit::OnEnable() {
    Unit::OnEnable();
    if (IncludeInAvoidanceList) Units.push_back(this);
}

void TownUnit::OnDisable() {
    Unit::OnDisable();
    // Erased without asking the flag, which may have changed since the unit was enabled.
    std::erase(Units, this);
}

bool TownUnit::LocalAvoidaneDisabled() const { return navAgent && !navAgent->avoidsOthers; }

void TownUnit::SetLocalAvoidaneDisabled(bool value) {
    // An agent that began without avoidance doesn't get it here.
    if (navAgent) navAgent->avoidsOthers = !value && originalObstacleAvoidance;
}

bool TownUnit::NavMeshAgentIsActive() const {
    if (!navAgent || !navAgent->IsOnSurface()) return false;
    if (navAgent->IsPathPending() || navAgent->RemainingDistance() > navAgent->stoppingDistance) return true;
    // The squares are compared: near its goal the agent counts as active while it does 0.1 units a
    // second.
    return navAgent->HasPath() && glm::dot(navAgent->Velocity(), navAgent->Velocity()) >= 0.01f;
}

// Or the agent would walk on alone, and end the leg with the unit far behind.
void TownUnit::SetIsPaused(bool value) {
    Unit::SetIsPaused(value);
    if (navMeshAgentIsUsed && navAgent) navAgent->SetStopped(value);
}

void TownUnit::Stop() {
    isNextLegStraight = false;
    if (NavMeshAgentIsActive()) navAgent->SetStopped(true);
    Unit::Stop();
}

void TownUnit::MoveStart(Vector3 destination) {
    bool isRouted = !std::exchange(isNextLegStraight, false) && MoveAroundWithNavigator;
    // After a straight leg the agent may be elsewhere, so it is moved before it plans. If either
    // call fails, the leg is straight.
    navMeshAgentIsUsed = isRouted && navAgent && navAgent->Warp(Position()) && navAgent->SetDestination(destination);
    if (navAgent) navAgent->SetStopped(!navMeshAgentIsUsed || IsPaused());
    Unit::MoveStart(destination);
}

bool TownUnit::MoveStep(Vector3 destination, float speed) {
    // The surface may go in the middle of a leg.
    navMeshAgentIsUsed = navMeshAgentIsUsed && navAgent && navAgent->IsOnSurface();
    if (!navMeshAgentIsUsed) return Unit::MoveStep(destination, speed);

    navAgent->speed = speed;
    Unit::MoveStep(navAgent->NextPosition() * Vector3(1, 0, 1), glm::length(navAgent->Velocity()));
    moveVector = Normalized(navAgent->Velocity());
    Vector3 left = destination - Position();
    // The result of the base step is dropped, as it only tells of the agent's next position. 0.02
    // is a square, about 0.14 units.
    return !NavMeshAgentIsActive() || glm::dot(left, left) < 0.02f;
}

void TownUnit::MoveStop() {
    if (std::exchange(navMeshAgentIsUsed, false) && navAgent) navAgent->ResetPath();
    Unit::MoveStop();
}
