#include "engine/walk/WalkAgent.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/walk/WalkSurface.h"

#include <recastnavigation/DetourObstacleAvoidance.h>
#include <recastnavigation/DetourPathCorridor.h>

namespace Engine {

FIELDS(WalkAgent, agentType, speed, radius, height, stoppingDistance, areaMask, avoidsOthers)

// How far it looks for the surface around a destination, or from under an obstacle that has come down on it.
static constexpr float SearchReach = 16;
static std::vector<WalkAgent*> agents;

struct WalkAgent::Route {
    static constexpr int MostCorners = 32;
    Route() { corridor.init(WalkMesh::LongestRoute + 1); }
    Vector3 Start() const { return {corridor.getPos()[0], 0, corridor.getPos()[2]}; }
    Vector3 End() const { return {corridor.getTarget()[0], 0, corridor.getTarget()[2]}; }

    dtPathCorridor corridor;
    dtQueryFilter filter;
    uint64_t surfaceVersion = 0;
    std::array<Vector3, MostCorners> corners;
    int cornerCount = 0;
};

WalkAgent::WalkAgent() = default;
WalkAgent::~WalkAgent() = default;

void WalkAgent::OnEnable() { agents.push_back(this); }

void WalkAgent::OnDisable() {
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
    return std::max(1.f, costs.at(size_t(area)).value_or(usual));
}

dtQueryFilter WalkAgent::Filter() const {
    dtQueryFilter filter;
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
    position = {point.x, 0, point.z};
    return onSurface = IsActiveAndEnabled() && FindNearest(point, height);
}

bool WalkAgent::SetDestination(Vector3 point) {
    WalkSurface* surface = WalkSurface::For(agentType);
    destination = point;
    if (onSurface && surface && Plan(*surface)) return true;
    ResetPath();
    return false;
}

void WalkAgent::ResetPath() {
    destination.reset();
    velocity = {};
    remaining = heldUpFor = pushesOnFor = 0;
}

bool WalkAgent::IsPathPending() const {
    const WalkSurface* surface = destination ? WalkSurface::For(agentType) : nullptr;
    return surface && surface->Version() != route->surfaceVersion;
}

bool WalkAgent::Plan(WalkSurface& surface) {
    if (!route) route = std::make_unique<Route>();
    WalkMesh& mesh = surface.GetMesh();
    route->filter = Filter();
    route->surfaceVersion = surface.Version();
    auto from = mesh.FindNearest(position, SearchReach, route->filter);
    auto goal = mesh.FindNearest(*destination, SearchReach, route->filter);
    if (!from || !goal) return false;
    mesh.FindRoute(*from, *goal, route->filter, route->corridor);
    FindCorners(mesh);
    leastRemaining = remaining;
    return true;
}

void WalkAgent::FindCorners(WalkMesh& mesh) {
    unsigned char flags[Route::MostCorners];
    dtPolyRef polygons[Route::MostCorners];
    route->cornerCount = route->corridor.findCorners(&route->corners[0].x, flags, polygons, Route::MostCorners,
                                                     &mesh.Query(), &route->filter);
    Vector3 last = route->Start();
    remaining = glm::distance(position, last);
    for (Vector3 corner : std::span(route->corners).first(size_t(route->cornerCount)))
        remaining += glm::distance(std::exchange(last, corner), corner);
    if (route->cornerCount > 0) remaining += glm::distance(last, route->End());
}

void WalkAgent::OnFrame() {
    if (!destination || stopped) velocity = {};
    if (!destination) return;
    WalkSurface* surface = WalkSurface::For(agentType);
    WalkMesh* mesh = surface ? &surface->GetMesh() : nullptr;
    if (!mesh || (IsPathPending() && !Plan(*surface))) {
        onSurface = false;
        return ResetPath();
    }
    float seconds = Clock::Delta();
    if (stopped || seconds <= 0) return;

    Vector3 before = position;
    Advance(*mesh, seconds);
    if (remaining <= stoppingDistance) ResetPath();
    velocity = (position - before) / seconds;
}

void WalkAgent::Advance(WalkMesh& mesh, float seconds) {
    float step = std::max(speed, 0.f) * seconds;
    if (position != route->Start()) {
        position = MoveTowards(position, route->Start(), step);
        return FindCorners(mesh);
    }
    if (auto aside = Dodge(mesh, seconds)) return MoveTo(mesh, position + *aside * seconds);
    // Around a corner without losing the rest of the step.
    for (int turns = 0; turns < 4 && step > 0 && route->cornerCount > 0; ++turns) {
        float way = glm::distance(position, route->corners[0]);
        MoveTo(mesh, MoveTowards(position, route->corners[0], step));
        step -= way;
    }
}

void WalkAgent::MoveTo(WalkMesh& mesh, Vector3 point) {
    route->corridor.movePosition(&point.x, &mesh.Query(), &route->filter);
    position = route->Start();
    FindCorners(mesh);
}

// False for a while after it has long come no nearer.
bool WalkAgent::IsPatient(float seconds) {
    constexpr float patience = 1.2f, leastProgress = 0.15f;
    heldUpFor += seconds;
    pushesOnFor -= seconds;
    if (remaining < leastRemaining - leastProgress * std::min(speed, 1.f)) {
        leastRemaining = remaining;
        heldUpFor = 0;
    } else if (heldUpFor > patience) {
        pushesOnFor = patience;
    }
    return pushesOnFor <= 0;
}

// The velocity that takes it past those near it; none when nobody is.
std::optional<Vector3> WalkAgent::Dodge(WalkMesh& mesh, float seconds) {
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
    // The last steps go straight, or it would circle whoever stands at its goal.
    if (route->cornerCount == 0 || remaining < 3 * radius + speed * seconds) return {};
    if (!avoidsOthers || speed <= 0 || !IsPatient(seconds)) return {};

    Vector3 wanted = Normalized(route->corners[0] - position) * speed;
    dtObstacleAvoidanceQuery& avoidance = mesh.Avoidance();
    avoidance.reset();
    for (const WalkAgent* other : agents) {
        // One without a way may have been put anywhere meanwhile.
        Vector3 place = other->destination ? other->position : other->GetObject().Position();
        float dx = place.x - position.x, dz = place.z - position.z;
        if (other == this || dx * dx + dz * dz > sight * sight) continue;
        // Those who stand or walk off behind it are no hindrance.
        if (dx * wanted.x + dz * wanted.z <= 0) continue;
        avoidance.addCircle(&place.x, other->radius, &other->velocity.x, &other->velocity.x);
    }
    if (avoidance.getObstacleCircleCount() == 0) return {};

    Vector3 chosen;
    avoidance.sampleVelocityAdaptive(&position.x, radius, speed, &velocity.x, &wanted.x, &chosen.x, &manner);
    // People don't turn on the spot; this also keeps two from answering each other's every twitch.
    constexpr float turnSeconds = 0.15f;
    return ClampMagnitude(Lerp(velocity, chosen, seconds / turnSeconds), speed);
}

}
