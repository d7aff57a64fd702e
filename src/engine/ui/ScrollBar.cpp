/*
 * Keeps a handle's anchors in step with a ScrollView and turns drags on the bar into positions of
 * that view. Follow runs at the start, on resizing and each time the view reports a scroll.
 */
#include "engine/ui/ScrollBar.h"

#include "engine/object/Fields.h"
#include "engine/ui/ScrollView.h"

namespace Engine {

FIELDS(ScrollBar, view, handle)

static constexpr float shortestHandle = 0.1f, longestHandle = 0.999f;

float ScrollBar::HandleLength() const { return view ? std::max(view->VisibleShare()[Along()], shortestHandle) : 1; }
bool ScrollBar::TakesTouches() const { return HandleLength() < longestHandle; }

void ScrollBar::OnStart() {
    if (view) view->OnScrolled.Add<&ScrollBar::Follow>(this);
    Follow();
}

void ScrollBar::Follow() {
    if (!view || !handle || !IsActiveAndEnabled()) return;
    Axis axis = Along();
    float length = HandleLength(), start = view->NormalizedPosition()[axis] * (1 - length);
    Anchors anchors = Anchors::Stretch();
    // Past an end the handle shrinks against it: a length of 0.4 at position 1.2 runs from 0.72 to
    // 1.
    anchors.min[axis] = Clamp(start, 0, 1 - shortestHandle);
    anchors.max[axis] = Clamp(start + length, shortestHandle, 1);
    handle->SetAnchors(anchors);
    handle->GetObject().SetActive(length < longestHandle);
}

void ScrollBar::OnDrag(PointerEvent& event) {
    auto now = GetFrame().ScreenToLocal(event.position),
         before = GetFrame().ScreenToLocal(event.position - event.delta);
    if (!now || !before || !TakesTouches()) return;
    Axis axis = Along();
    // The handle travels only the part of the bar that it leaves free: on a bar of 200 with a
    // length of 0.25, 30 units move the view by 30 / 150 = 0.2. TakesTouches has ruled out a
    // missing view and a full-length handle.
    float moved = (*now - *before)[axis] / (GetFrame().Size()[axis] * (1 - HandleLength()));
    view->SetNormalizedPosition(axis, Clamp01(view->NormalizedPosition()[axis] + moved));
}

}
