/*
 * Rebuilds a camera's batch only when its view or the renderers in sight have changed. Update
 * takes the new view, Look lists the renderers in sight with their versions, and Build sorts and
 * draws them if the view or that list differs from the last one.
 */
#include "engine/draw/CameraPicture.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SortingGroup.h"

namespace Engine {

namespace {

// The four planes through the screen's edges.
class Sides {
public:
    explicit Sides(const Matrix& worldToClip) {
        Matrix rows = glm::transpose(worldToClip);
        for (int i = 0; i < 4; ++i) {
            // The planes are w + x, w - x, w + y and w - y in clip space, each of which is at
            // least 0 between the screen's edges.
            planes[i] = i % 2 ? rows[3] - rows[i / 2] : rows[3] + rows[i / 2];
            reaches[i] = glm::abs(planes[i]) * 0.5f;
        }
    }

    bool Admit(const Bounds& bounds) const {
        const Vector3 &center = bounds.center, &size = bounds.size;
        for (int i = 0; i < 4; ++i) {
            const Vector4 &plane = planes[i], &reach = reaches[i];
            float inside = plane.x * center.x + plane.y * center.y + plane.z * center.z + plane.w;
            // Adds the most that half the box's size can reach inwards, so a box is refused only
            // when it lies wholly outside one plane.
            if (inside + reach.x * size.x + reach.y * size.y + reach.z * size.z < 0) return false;
        }
        return true;
    }

private:
    Vector4 planes[4], reaches[4];
};

}

bool CameraPicture::Update(const Camera& camera) {
    View before =
        std::exchange(view, {camera.Projection() * camera.View(), camera.PixelSize(), SortingGroup::OrderVersion()});
    Look(camera);
    if (view == before && seen == drawn) return false;
    std::swap(drawn, seen);
    seen.reserve(drawn.capacity());
    Build(camera);
    return true;
}

void CameraPicture::Look(const Camera& camera) {
    Sides sides(view.worldToClip);
    inSight.clear();
    seen.clear();
    for (Renderer* renderer : Renderer::All()) {
        if (!renderer->IsSeenBy(camera)) continue;
        uint32_t placement = renderer->GetObject().PlacementVersion();
        // A renderer without kept bounds for this placement can't be ruled out, so it counts as in
        // sight.
        if (auto& bounds = renderer->KeptBounds(placement); bounds && !sides.Admit(*bounds)) continue;
        inSight.push_back(renderer);
        seen.push_back({renderer->Id(), renderer->version, placement});
    }
}

void CameraPicture::Build(const Camera& camera) {
    order.Sort(inSight, camera.GetObject().Forward());
    batch.Clear();
    for (Renderer* renderer : inSight) {
        batch.SetClip({});
        Guarded(renderer, [&] { renderer->Draw(batch, camera); });
    }
}

}
