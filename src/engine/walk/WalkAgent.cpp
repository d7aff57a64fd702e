/*
 * Moves a point along a route over the walking surface, one step a frame. SetDestination and
 * OnFrame let Plan fill the corners; then OnFrame either dodges other agents with StepAside or
 * goes from corner to corner with FollowRoute, and derives the remaining way and the velocity from
 * the result. Only Warp puts an agent on the surface: before it, and again after the agent was
 * disabled or found no way on a changed surface, SetDestination fails. Enabled agents share one
 * list, which Dodge reads to see who is near.
 */
#include "engine/walk/WalkAgent.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/walk/WalkSurface.h"

#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourObstacleAvoidance.h>

namespace Engine {

FIELDS(WalkAgent, agentType, speed, radius, height, stoppingDistance, areaMask, avoidsOthers)

// How far it looks for the surface around a destination, or from under an obstacle that has come down on it.
static constexpr float SearchReach = 16;
static std::vector<WalkAgent*> agents;

void WalkAgent::OnEnable() { agents.push_back(this); }

void WalkAgent::OnDisable() {
    // The list holds plain pointers, so an agent that stayed in it could dangle.
    std::erase(agents, this);
    ResetPath();
    onSurface = false;
}

void WalkAgent::SetAreaCost(int area, float cost) {
    if (area < 0 || area >= WalkArea::Count) return Log::Error(Format("There is no walking area {0}", area), this);
    costs[size_t(area)] = cost;
}

// The search takes the straight distance for the least that a way can cost.
float WalkAgent::AreaCost(int area) const {
    const WalkSurface* surface = WalkSurface::For(agentType);
    float usual = surface && area < std::ssize(surface->areaCosts) ? surface->areaCosts[size_t(area)] : 1;
    // An own cost comes before the surface's, and nothing is below 1: 0.5 over a surface's 3 gives
    // 1.
    return std::max(1.f, costs.at(size_t(area)).value_or(usual));
}

dtQueryFilter WalkAgent::Filter() const {
    dtQueryFilter filter;
    // BuildTile gives each polygon the flag 1 << area, which this mask is matched with.
    filter.setIncludeFlags(areaMask);
    for (int area = 0; area < WalkArea::Count; ++area) filter.setAreaCost(area, AreaCost(area));
    return filter;
}

std::optional<Vector3> WalkAgent::FindNearest(Vector3 point, float within) const {
    WalkSurface* surface = WalkSurface::For(agentType);
    auto place = surface ? surface->GetMesh().FindNearest(point, within, Filter()) : std::nullopt;
    return place ? std::optional(place->point) : std::nullopt;
}

bool WalkAgent::Warp(Vector3 point) {
    ResetPath();
    // Kept even when this returns false, and not moved onto the surface: the first corner of the
    // next way does that.
    position = {point.x, 0, point.z};
    return onSurface = IsActiveAndEnabled() && FindNearest(point, height);
}

bool WalkAgent::SetDestination(Vector3 point) {
    WalkSurface* surface = WalkSurface::For(agentType);
    destination = point;
    // A failure also drops the way it had before.
    if (!onSurface || !surface || !Plan(*surface)) ResetPath();
    progress = {.leastRemaining = remaining};
    return HasPath();
}

void WalkAgent::ResetPath() {
    destination.reset();
    velocity = {};
    remaining = 0;
}

bool WalkAgent::IsPathPending() const {
    const WalkSurface* surface = destination ? WalkSurface::For(agentType) : nullptr;
    return surface && surface->Version() != surfaceVersion;
}

bool WalkAgent::Plan(WalkSurface& surface) {
    WalkMesh& mesh = surface.GetMesh();
    dtQueryFilter filter = Filter();
    auto from = mesh.FindNearest(position, SearchReach, filter);
    auto goal = mesh.FindNearest(*destination, SearchReach, filter);
    if (!from || !goal) return false;
    corners.reserve(WalkMesh::MostCorners);
    mesh.FindRoute(*from, *goal, filter, corners);
    // Corner 0 is the start on the mesh, so an agent beside it walks there first.
    nextCorner = 0;
    hasStrayed = false;
    surfaceVersion = surface.Version();
    remaining = MeasureRemaining();
    return true;
}

float WalkAgent::MeasureRemaining() const {
    float length = 0;
    for (size_t i = nextCorner; i < corners.size(); ++i)
        length += glm::distance(i == nextCorner ? position : corners[i - 1], corners[i]);
    return length;
}

void WalkAgent::OnFrame() {
    if (!destination || stopped) velocity = {};
    if (!destination) return;
    WalkSurface* surface = WalkSurface::For(agentType);
    WalkMesh* mesh = surface ? &surface->GetMesh() : nullptr;
    // Comes before the check for stopped, so a waiting agent plans anew as well.
    if (!mesh || (IsPathPending() && !Plan(*surface))) {
        onSurface = false;
        return ResetPath();
    }
    float seconds = Clock::Delta();
    // Time that stands still would divide by zero below.
    if (stopped || seconds <= 0) return;

    Vector3 before = position;
    if (!StepAside(*mesh, seconds)) {
        // From beside the line a wall may block the old corner, so the way is planned from here.
        if (hasStrayed) Plan(*surface);
        FollowRoute(speed * seconds);
    }
    remaining = MeasureRemaining();
    if (remaining <= stoppingDistance) ResetPath();
    // Set after ResetPath, so the last step still shows; the next frame clears it.
    velocity = (position - before) / seconds;
}

// A step of 0.5 with corners 0.2 and 1 farther on spends 0.2 on the first and 0.3 toward the
// second. A corner met exactly also counts as passed, which leaves 0 of the way at the goal.
void WalkAgent::FollowRoute(float step) {
    for (; step > 0 && nextCorner < corners.size(); ++nextCorner) {
        float way = glm::distance(position, corners[nextCorner]);
        position = MoveTowards(position, corners[nextCorner], step);
        if (way > step) return;
        step -= way;
    }
}

// False when nobody is in its way, or it no longer cares.
bool WalkAgent::StepAside(WalkMesh& mesh, float seconds) {
    constexpr float onIt = 0.02f;
    // Radius 0.25, speed 1 and 0.02 seconds make a step of 0.02, and dodging ends below 0.77 from
    // the goal. IsPatient is asked last, so its times run only while nothing else rules dodging
    // out.
    float step = speed * seconds;
    // The last steps go straight, or it would circle whoever stands at its goal.
    if (!avoidsOthers || step <= 0 || remaining < 3 * radius + step || !IsPatient(seconds)) return false;
    // Off the line it would never meet a corner exactly.
    size_t corner = nextCorner;
    while (corner + 1 < corners.size() && glm::distance(position, corners[corner]) < radius + step) ++corner;
    std::optional<Vector3> chosen = Dodge(mesh, corners[corner], seconds);
    if (!chosen) return false;

    dtQueryFilter filter;
    filter.setIncludeFlags(areaMask);
    auto from = mesh.FindNearest(position, onIt, filter);
    if (!from) return false;
    position = MoveTowards(position, mesh.Slide(*from, position + *chosen * seconds, filter), step);
    nextCorner = corner;
    return hasStrayed = true;
}

// False for a while after it has long come no nearer, and for longer each time.
bool WalkAgent::IsPatient(float seconds) {
    // At speed 1 it must come 0.15 nearer within 1.2 seconds, at speed 0.1 only 0.015. Otherwise
    // it pushes on for 1.2 seconds, the next time for 2.4, until SetDestination starts the count
    // again.
    constexpr float patience = 1.2f, leastProgress = 0.15f;
    progress.heldUpFor += seconds;
    progress.pushesOnFor -= seconds;
    bool isHeldUp = progress.heldUpFor > patience;
    if (isHeldUp) progress.pushesOnFor = patience * float(++progress.timesHeldUp);
    if (isHeldUp || remaining < progress.leastRemaining - leastProgress * std::min(speed, 1.f)) {
        progress.leastRemaining = remaining;
        progress.heldUpFor = 0;
    }
    return progress.pushesOnFor <= 0;
}

// The velocity that takes it past those near it; none when nobody is.
std::optional<Vector3> WalkAgent::Dodge(WalkMesh& mesh, Vector3 toward, float seconds) const {
    constexpr float sight = 1.5f;
    static constexpr dtObstacleAvoidanceParams manner{.velBias = 0.5f,
                                                      .weightDesVel = 2,
                                                      .weightCurVel = 0.75f,
                                                      .weightSide = 0.75f,
                                                      .weightToi = 2.5f,
                                                      .horizTime = 2.5f,
                                                      .adaptiveDivs = 7,
                                                      .adaptiveRings = 2,
                                                      .adaptiveDepth = 3};

    Vector3 wanted = Normalized(toward - position) * speed;
    dtObstacleAvoidanceQuery& avoidance = mesh.Avoidance();
    // The agents on this mesh share the query, which still holds the circles of the last one.
    avoidance.reset();
    for (const WalkAgent* other : agents) {
        // One without a way may have been put anywhere meanwhile.
        Vector3 place = other->destination ? other->position : other->GetObject().Position();
        float dx = place.x - position.x, dz = place.z - position.z;
        if (other == this || dx * dx + dz * dz > sight * sight) continue;
        // Those who stand or walk off behind it are no hindrance.
        if (dx * wanted.x + dz * wanted.z <= 0) continue;
        // The query was made for 8 circles and ignores more, by order in the list and not by
        // distance.
        avoidance.addCircle(&place.x, other->radius, &other->velocity.x, &other->velocity.x);
    }
    if (avoidance.getObstacleCircleCount() == 0) return {};

    Vector3 chosen;
    avoidance.sampleVelocityAdaptive(&position.x, radius, speed, &velocity.x, &wanted.x, &chosen.x, &manner);
    // People don't turn on the spot; this also keeps two from answering each other's every twitch.
    constexpr float turnSeconds = 0.15f;
    // A frame of 0.03 seconds takes a fifth of the turn.
    return ClampMagnitude(Lerp(velocity, chosen, seconds / turnSeconds), speed);
}

}
