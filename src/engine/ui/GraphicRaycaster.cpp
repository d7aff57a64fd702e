#include "engine/ui/GraphicRaycaster.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"

namespace Engine {

FIELDS(GraphicRaycaster)

namespace {

// The nearest of the small buttons that a finger has just missed.
class NearMiss {
public:
    void Consider(const Widget& widget, Vector2 point, int depth) {
        Rect rect = widget.GetFrame().ScreenRect();
        Vector2 outside = glm::max(glm::abs(point - rect.Center()) - rect.Size() / 2.f, 0.f);
        Vector2 reach = glm::max((GraphicRaycaster::FingerSize() - rect.Size()) / 2.f, 0.f);
        if (outside.x > reach.x || outside.y > reach.y || glm::length(outside) >= distance) return;
        *this = {&widget.GetObject(), depth, glm::length(outside), rect.Center()};
    }

    // It wins over what it lies on, but takes nothing from a neighbour that was hit.
    void YieldTo(const Widget& hit) {
        SceneObject* rival = object ? Handlers::Find<IClickHandler>(&hit.GetObject()) : nullptr;
        Frame* frame = rival ? rival->GetComponent<Frame>() : nullptr;
        if (frame && !frame->ScreenRect().Contains(center)) object = nullptr;
    }

    SceneObject* object = nullptr;
    int depth = 0;
    float distance = INFINITY;
    Vector2 center;
};

}

float GraphicRaycaster::FingerSize() {
    constexpr float inches = 9 / 25.4f;
    return inches * Screen::Dpi();
}

void GraphicRaycaster::Raycast(const PointerEvent& pointer, std::vector<RaycastResult>& results) {
    for (Canvas* canvas : Canvas::All())
        if (canvas->GetObject().GetComponentAbove<GraphicRaycaster>() == this)
            RaycastCanvas(*canvas, pointer.position, results);
}

void GraphicRaycaster::RaycastCanvas(Canvas& canvas, Vector2 point, std::vector<RaycastResult>& results) {
    Camera* camera = canvas.GetCamera();
    if (!camera) return;
    const Ray ray = camera->ScreenToRay(point);
    const size_t first = results.size();
    auto report = [&](SceneObject* object, int depth) {
        int order = int(canvas.GetSortingLayer()) * (1 << 20) + canvas.SortingOrder();
        float distance = camera->WorldToViewport(canvas.GetObject().Position()).z;
        results.push_back({object, this, camera->depth, order, distance, canvas.Age(), depth});
    };

    NearMiss nearMiss;
    const CanvasContents& contents = canvas.Contents();
    for (int depth = int(contents.Entries().size()); depth-- > 0;) {
        const CanvasContents::Entry& entry = contents.Entries()[size_t(depth)];
        const Appearance& appearance = contents.AppearanceOf(entry);
        Widget* widget = entry.widget;
        if (!widget || !widget->TakesTouches() || !appearance.touchable) continue;
        auto local = widget->GetFrame().RayToLocal(ray);
        if (!local || (appearance.clip && !appearance.clip->Contains(point))) continue;

        bool isTopmost = results.size() == first;
        if (widget->GetFrame().GetRect().Contains(*local)) {
            if (isTopmost) nearMiss.YieldTo(*widget);
            if (isTopmost || results.back().object != &widget->GetObject()) report(&widget->GetObject(), depth);
        } else if (isTopmost && widget->TakesNearTouches()) {
            nearMiss.Consider(*widget, point, depth);
        }
    }
    if (nearMiss.object) report(nearMiss.object, nearMiss.depth);
}

}
