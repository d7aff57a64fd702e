/*
 * Plays a pointer's targets as one touch: Obey presses on the first, glides over the others and
 * lets go behind the last. PlaceOf finds the screen point for a target, through the camera for the
 * world and through SeenPartOf for widgets. With a single target the touch is a tap.
 */
#include "support/PointedAt.h"

#include "engine/scene/FrameLoop.h"
#include "engine/system/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Layout.h"
#include "state/entities/EntityView.h"
#include "support/WorldTouches.h"
#include "ui/pointers/FloatingElement.h"

namespace PointedAt {

namespace {

constexpr double FrameTime = 1.0 / 60;

// The end of a list may cut a row in two.
Vector2 SeenPartOf(SceneObject& widget) {
    Layout::Update();
    const Rect area = Frame::Of(widget).ScreenRect();
    // Tries the middle, then 35% of the height to either side: for a row 100 high around y = 200
    // these are 200, 235 and 165. If something else is hit at all three, the middle is used
    // anyway.
    for (float above : {0.f, 0.35f, -0.35f}) {
        const Vector2 point = area.Center() + Vector2(0, above * area.Size().y);
        const SceneObject* hit = EventSystem::Current()->ObjectAt(point);
        if (hit && (hit == &widget || hit->IsChildOf(widget))) return point;
    }
    return area.Center();
}

Vector2 PlaceOf(const FloatingElement::TargetElement& pointedAt) {
    SceneObject& target = *pointedAt.Target;
    if (pointedAt.Space != CoordSpace::WorldSpace) return SeenPartOf(target);
    const auto* view = target.GetComponentAbove<EntityView>();
    return WorldTouches::ScreenPoint((view ? view->GetObject() : target).Position() + Vector3(0, 0.3f, 0));
}

}

void Obey(const FloatingElement& pointer) {
    // What he does may end the pointing.
    std::vector<FloatingElement::TargetElement> way(pointer.Targets().begin(), pointer.Targets().end());
    std::erase_if(way, [](auto& target) { return !target.Target; });
    if (way.empty()) return;
    Input::Press(PlaceOf(way.front()));
    FrameLoop::Run(FrameTime);
    // Twenty steps of 0.05 take a third of a second. The bound lies a little above 1 so that
    // rounding can't swallow the last step.
    for (const auto& next : way | std::views::drop(1)) {
        const Vector2 start = Input::PointerPosition();
        // The camera may still be on its way, and his eyes follow.
        for (float share = 0.05f; share < 1.01f && next.Target; share += 0.05f) {
            Input::Move(Lerp(start, PlaceOf(next), share));
            FrameLoop::Run(FrameTime);
        }
    }
    WorldTouches::Release();
}

}
