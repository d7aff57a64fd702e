/*
 * Places a small body beside a point or a widget, then watches the pointer to know when to close
 * it. OnInit picks the screen points, SetPosition turns them into a pivot and a local position,
 * and UpdateArrow reads that pivot, so it has to run last. From then on OnFrame steps through the
 * press phases from the one that OnInit chose.
 */
#include "ui_widgets/hints/UIHint.h"

#include "engine/object/Fields.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"
#include "ui/spaces/GUISpaces.h"

FIELDS(UIHint, hintTransform, cursorOffset, arrow, left, right, pivotBounds)

void UIHint::OnWake() {
    WindowBase::OnWake();
    Screen::OnResized.Add<&UIHint::OnScreenResized>(this);
}

// What it points at is elsewhere now.
void UIHint::OnScreenResized() {
    if (IsOpened()) Close();
}

void UIHint::OnInit(SceneObject* tapTarget) {
    // If the pointer is already up, there is no opening press to wait out, and the next press
    // counts at once.
    isPressed = Input::PointerHeld() ? PressPhase::InitHolding : PressPhase::InitRelease;
    GetObject().SetAsLastSibling();

    const Frame* widget = tapTarget ? tapTarget->GetComponent<Frame>() : nullptr;
    if (!widget) return SetPosition(GUISpaces::PositionConvert(tapTarget, CoordSpace::ScreenSpace));
    const Rect& rect = widget->GetRect();
    auto middleOfEdge = [&](float x) { return widget->LocalToScreen(rect.Min() + rect.Size() * Vector2(x, 0.5f)); };
    SetPosition(middleOfEdge(0), middleOfEdge(1));
}

void UIHint::SetPosition(Vector2 leftPoint, Vector2 rightPoint) {
    const Vector2 share = (leftPoint + rightPoint) / 2.f / Vector2(Screen::Size());
    const bool opensRight = share.x < 0.5f;
    // A target at 30% of the width and 25% of the height gives the pivot (0, 0.25) with the
    // default bounds.
    const Vector2 pivot(opensRight ? 0 : 1, std::clamp(share.y, pivotBounds.x, pivotBounds.y));
    hintTransform->SetPivot(pivot);

    const Vector2 anchor =
        hintTransform->Parent()->ScreenToLocal(opensRight ? rightPoint : leftPoint).value_or(Vector2());
    // The factor runs from -1 to 1: with the default offset, pivot x 0 adds 8, pivot x 1 subtracts
    // 8, and pivot y 0.5 adds nothing.
    hintTransform->GetObject().SetLocalPosition({anchor - cursorOffset * (pivot - 0.5f) * 2.f, 0});
    UpdateArrow();
}

// Tied to the body's pivot, it stays at the target whatever size the layout gives the body.
void UIHint::UpdateArrow() {
    const bool onLeft = hintTransform->Pivot().x < 0.5f;
    arrow->SetAnchors(Anchors::At(hintTransform->Pivot()));

    SceneObject& object = arrow->GetObject();
    object.SetLocalScale({1, onLeft ? 1 : -1, 1});
    object.SetLocalPosition({onLeft ? left : right, 0});
}

// The phases only move forward, one step a frame at most, so the close comes a frame after the
// second release was seen.
void UIHint::OnFrame() {
    if (!IsOpened()) return;
    const bool held = Input::PointerHeld();
    switch (isPressed) {
    case PressPhase::InitHolding:
        if (!held) isPressed = PressPhase::InitRelease;
        break;
    case PressPhase::InitRelease:
        if (held) isPressed = PressPhase::SecondHolding;
        break;
    case PressPhase::SecondHolding:
        if (!held) isPressed = PressPhase::SecondRelease;
        break;
    case PressPhase::SecondRelease: Close(); break;
    }
}
