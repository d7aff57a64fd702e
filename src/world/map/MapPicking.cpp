/*
 * Finds what the pointer ray meets and remembers the last pick, so that repeated taps walk on
 * through what is stacked there. Colliders come before the elements of the map cell under the ray.
 * GetScreenPointObjectAuto decides between repeating the last pick and moving on; lastTap,
 * lastTarget, lastTaker and currentDepth carry that decision from one press to the next, and being
 * static they outlive a map. NoteTap must follow a press for the next one to count as second or
 * repeated.
 */
#include "world/map/MapPicking.h"

#include "camera/GameCamera.h"
#include "camera/GroundGeometry.h"
#include "engine/draw/Camera.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/EventSystem.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"

namespace {

constexpr float NearReach = 500, FarReach = 2000;

// Valid until the next call.
std::span<const RayHit> Cast(const Ray& ray, float reach, LayerMask layers) {
    static std::vector<RayHit> hits;
    BoxCollider::RayCast(ray, reach, layers, hits);
    return hits;
}

std::span<const RayHit> PickableColliders(const Ray& ray) {
    auto clickers = Cast(ray, NearReach, LayersManager::clicker);
    // The second cast overwrites the buffer behind clickers, but runs only when that span is
    // empty.
    return !clickers.empty() ? clickers
                             : Cast(ray, FarReach, {LayersManager::clickableLayer, LayersManager::areaLayer});
}

SceneObject* ObjectOf(const RayHit& hit) { return &hit.collider->GetObject(); }

std::vector<IMapObject*> MapObjectsUnder(const Ray& ray) {
    Map* map = Map::Instance();
    return map ? map->GetObjects(GroundGeometry::PointRaycast(ray), 0) : std::vector<IMapObject*>();
}

}

Ray MapPicking::PointerRay() { return GroundGeometry::GetCamera()->ScreenToRay(Input::PointerPosition()); }

SceneObject* MapPicking::GetScreenPointObject(const Ray& ray, int depth) {
    auto hits = PickableColliders(ray);
    return hits.empty() ? GetScreenPointMapObject(ray, depth) : ObjectOf(hits.front());
}

SceneObject* MapPicking::GetScreenPointCollider(const Ray& ray) {
    auto hits = PickableColliders(ray);
    // With A before B, a last pick of A gives B and a last pick of B gives A; a lone collider
    // comes back even if it was the last pick.
    for (const RayHit& hit : hits)
        if (lastTarget != ObjectOf(hit)) return ObjectOf(hit);
    return hits.empty() ? nullptr : ObjectOf(hits.front());
}

SceneObject* MapPicking::GetScreenPointMapObject(const Ray& ray, int depth) {
    Map* map = Map::Instance();
    IMapObject* object = map ? map->GetObject(GroundGeometry::PointRaycast(ray), depth) : nullptr;
    return object ? &object->GetSceneObject() : nullptr;
}

void MapPicking::GetScreenPointObjects(std::vector<SceneObject*>& found, const Ray& ray, int depth) {
    found.clear();
    for (const RayHit& hit : Cast(ray, NearReach, LayersManager::clickable)) found.push_back(ObjectOf(hit));
    // An element that the finger misses answers with the next one, which so comes up more than once.
    for (SceneObject* previous = nullptr; SceneObject* object = GetScreenPointMapObject(ray, depth); ++depth)
        if (std::exchange(previous, object) != object) found.push_back(object);
}

bool MapPicking::PointRayContainsObject(const SceneObject& object) {
    Ray ray = PointerRay();
    return std::ranges::any_of(MapObjectsUnder(ray),
                               [&](IMapObject* found) { return &found->GetSceneObject() == &object; }) ||
           std::ranges::any_of(Cast(ray, NearReach, LayersManager::clickable),
                               [&](const RayHit& hit) { return ObjectOf(hit)->IsChildOf(object); });
}

// A script points at it, and perhaps something else stands before it.
SceneObject* MapPicking::FirstAllowed() {
    std::vector<SceneObject*> found;
    GetScreenPointObjects(found);
    auto first = std::ranges::find_if(found, [](const SceneObject* o) { return GameCamera::IsClickAllowed(*o); });
    return first == found.end() ? nullptr : *first;
}

void MapPicking::NoteTap() { lastTap = {GroundGeometry::PointMouse(), Clock::Now()}; }

// It means what took the first, wherever that is seen by now. If that was picked up, only more of the kind is meant.
bool MapPicking::IsSecondTap() {
    // Without a noted tap there is nothing to repeat, however quick the press: after ForgetTap the
    // next one starts a fresh pick.
    if (!lastTap || !EventSystem::IsSecondTap(Input::PointerPosition())) return false;
    lastTarget = lastTaker;
    if (lastTarget && lastTarget->IsActiveInScene()) return true;
    const std::span<const RayHit> more = Cast(PointerRay(), NearReach, LayersManager::clicker);
    lastTaker = lastTarget = more.empty() ? nullptr : ObjectOf(more.front());
    return true;
}

SceneObject* MapPicking::GetScreenPointObjectInFlight() {
    if (IsSecondTap()) return lastTarget;
    currentDepth = 0;
    return lastTaker = lastTarget = GetScreenPointObject();
}

// By the place on the ground, since a tap may make the camera fly.
bool MapPicking::IsRepeatedTap() {
    constexpr double longestPause = 10;
    constexpr float sameSpotInches = 0.25f;
    // Taking the tap out makes it count once; the next press needs a new NoteTap.
    const std::optional<Tap> tap = std::exchange(lastTap, std::nullopt);
    if (!tap || Clock::Now() - tap->time > longestPause) return false;
    const Vector2 seenAt(GroundGeometry::GetCamera()->WorldToScreen(tap->ground));
    // At 160 dots per inch this allows 40 pixels.
    return glm::distance(seenAt, Input::PointerPosition()) <= sameSpotInches * Screen::Dpi();
}

SceneObject* MapPicking::GetScreenPointObjectAuto() {
    // The order matters: IsRepeatedTap empties lastTap, which IsSecondTap needs. Both run even for
    // a second tap, so the old tap is used up either way.
    const bool isSecond = IsSecondTap(), isRepeated = IsRepeatedTap();
    if (!isSecond) lastTaker = PickNext(isRepeated);
    return lastTarget;
}

SceneObject* MapPicking::PickNext(bool isRepeated) {
    if (!isRepeated || !lastTarget) {
        lastTarget = nullptr;
        currentDepth = 0;
    }
    if (GameCamera::IsRestricted(GameCamera::Restrictions::Clicks))
        if (SceneObject* allowed = FirstAllowed()) return lastTarget = allowed;
    Ray ray = PointerRay();
    if (SceneObject* collider = GetScreenPointCollider(ray)) {
        currentDepth = 0;
        const MapPicking* map = Map::Instance();
        // Getting the last target again means no other collider is there, so the press goes on to
        // the map objects. Over one map object, repeated taps give collider, object, collider,
        // because the object is then the last target.
        if (lastTarget != collider || !map || !map->enableOrderedClicksForColliders) return lastTarget = collider;
        lastTarget = nullptr;
    }
    return lastTarget = NextMapObject(ray);
}

// Each round goes one element deeper, so it ends with the cell's list.
SceneObject* MapPicking::NextMapObject(const Ray& ray) {
    // The depth stays on the returned element, so the next round skips it as lastTarget. With A
    // and B in the cell and no collider: A at depth 0, B at depth 1, then the list ends and A
    // comes again.
    for (; SceneObject* object = GetScreenPointMapObject(ray, currentDepth); ++currentDepth)
        if (lastTarget != object) return object;
    currentDepth = 0;
    // Colliders are asked here as well, so a lone one over an empty cell is picked again.
    return GetScreenPointObject(ray, 0);
}
