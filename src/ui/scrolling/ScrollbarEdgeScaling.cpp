/*
 * Recomputes the object's scale from its horizontal place in the viewport on each scroll event,
 * and once on enabling. The event is held only while the component is enabled.
 */
#include "ui/scrolling/ScrollbarEdgeScaling.h"

#include "engine/object/Fields.h"
#include "engine/ui/ScrollView.h"

FIELDS(ScrollbarEdgeScaling, Owner, Edge, ScalingAxes, initScale)

void ScrollbarEdgeScaling::OnWake() {
    if (!Owner) Owner = GetObject().GetComponentAbove<ScrollView>();
    // Apply overwrites the local scale, so the full one has to be kept before the first call.
    if (initScale.x <= 0) initScale = GetObject().LocalScale();
}

void ScrollbarEdgeScaling::OnEnable() {
    if (!Owner) return;
    Owner->OnScrolled.Add<&ScrollbarEdgeScaling::Apply>(this);
    Apply();
}

void ScrollbarEdgeScaling::OnDisable() {
    if (Owner) Owner->OnScrolled.Remove<&ScrollbarEdgeScaling::Apply>(this);
}

void ScrollbarEdgeScaling::Apply() {
    const Frame& viewport = Owner->Viewport();
    const Rect& view = viewport.GetRect();
    const float x = viewport.GetObject().ToLocal(GetObject().Position()).x;
    const float toEdge = view.width / 2 - std::abs(x - view.Center().x);
    // With Edge at (0, 10), a distance of 6 gives 0.4, so 0.6 of the scale remains; outside the
    // view it stops at 1.
    const float gone = toEdge >= Edge.y ? 0 : std::min(1.f, (Edge.y - toEdge) / (Edge.y - Edge.x));
    GetObject().SetLocalScale(
        {Lerp(initScale.x, 0, gone * ScalingAxes.x), Lerp(initScale.y, 0, gone * ScalingAxes.y), 1});
}
