#pragma once

#include "engine/scene/Component.h"

namespace Engine {

class BoxCollider;

struct RayHit {
    Ref<BoxCollider> collider;
    float distance = 0;
    Vector3 point;
};

// A box that moves, turns and scales with its object. Rays find it while it is active and enabled.
class BoxCollider : public Component {
    OBJECT(BoxCollider, Component)
public:
    // Fills the list anew, nearest first, so that a caller can keep it. A box around the ray's origin isn't hit.
    static void RayCast(const Ray& ray, float maxDistance, LayerMask layers, std::vector<RayHit>& hits);

    Bounds WorldBounds() const { return Bounds{center, size}.Transformed(GetObject().LocalToWorld()); }

    Vector3 center, size{1};
    bool isTrigger = false;

private:
    void OnEnable() override;
    void OnDisable() override;
    std::optional<float> Entry(const Ray& ray);

    size_t place = 0;
    Matrix worldToLocal;
    uint32_t placementVersion = 0;
};

}
