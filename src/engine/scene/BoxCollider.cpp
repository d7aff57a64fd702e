/*
 * Casts rays against the boxes that are enabled. Enabling and disabling keep them in one shared
 * list, where each box knows its index, and RayCast goes through that list. Each box takes the ray
 * into its own space.
 */
#include "engine/scene/BoxCollider.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(BoxCollider, center, size, isTrigger)

static std::vector<BoxCollider*> colliders;

void BoxCollider::OnEnable() {
    place = colliders.size();
    colliders.push_back(this);
}

void BoxCollider::OnDisable() {
    // The last box fills the gap, so leaving takes the same short time in a list of any length;
    // the order of the list means nothing.
    colliders[place] = colliders.back();
    colliders[place]->place = place;
    colliders.pop_back();
}

// The ray's direction is scaled along with the box, so the distance comes out in world units.
std::optional<float> BoxCollider::Entry(const Ray& ray) {
    if (uint32_t version = GetObject().PlacementVersion(); std::exchange(placementVersion, version) != version)
        worldToLocal = GetObject().WorldToLocal();
    // A box flattened to zero on an axis can't be hit.
    if (glm::determinant(glm::mat3(worldToLocal)) == 0) return {};
    return Bounds{center, size}.Entry(
        {worldToLocal * Vector4(ray.origin, 1), worldToLocal * Vector4(ray.direction, 0)});
}

void BoxCollider::RayCast(const Ray& given, float maxDistance, LayerMask layers, std::vector<RayHit>& hits) {
    Ray ray{given.origin, Normalized(given.direction)};
    hits.clear();
    for (BoxCollider* collider : colliders) {
        if (!layers.Has(collider->GetObject().GetLayer())) continue;
        if (auto distance = collider->Entry(ray); distance && *distance <= maxDistance)
            hits.push_back({collider, *distance, ray.At(*distance)});
    }
    // Equal distances are ordered by id, so the result doesn't depend on the list's order.
    std::ranges::sort(hits, {}, [](const RayHit& hit) { return std::pair(hit.distance, hit.collider.Id()); });
}

}
