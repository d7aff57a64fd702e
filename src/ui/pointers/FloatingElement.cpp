/*
 * Places a pooled pointer on the interface, at one target or between two neighbours in its list.
 * Set and Add fill the list, SetCurrentTarget picks a fractional place in it, and Follow turns
 * that into a local position through OnUpdate. Offsets are resolved once, when a target is added,
 * but positions anew on each Follow. OnDespawned clears what the next use of the pooled object
 * must not inherit.
 */
#include "ui/pointers/FloatingElement.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Group.h"
#include "engine/ui/LayoutElement.h"
#include "presentation/tweens/TweenAlpha.h"
#include "ui/windows/WindowBase.h"

FIELDS(FloatingElement)

namespace {

constexpr float AppearSeconds = 0.2f;
// An offset of 1 is that much of a widget's size.
constexpr float OffsetReach = 0.85f;

// The face of a bubble has a frame too, but stands in the world.
const Frame* InterfaceFrameOf(const SceneObject* object) {
    const Frame* frame = object ? object->GetComponent<Frame>() : nullptr;
    const Canvas* canvas = frame ? object->GetComponentAbove<Canvas>() : nullptr;
    return canvas && canvas->GetCamera() != Camera::Main() ? frame : nullptr;
}

}

FloatingElement::TargetElement::TargetElement(SceneObject* target, Vector3 offset, EaseType easing)
    : Target(target), Offset(offset), Tweener(easing) {
    const Frame* frame = InterfaceFrameOf(target);
    if (!frame) return;
    Space = CoordSpace::UISpace;
    // 0.5 minus the pivot leads from the pivot to the middle. With a width of 100, a pivot of 0
    // and an offset of 1, x becomes 100 * (0.5 + 0.85) = 135.
    Offset = {frame->SizeDelta() * (0.5f - frame->Pivot() + Vector2(offset) * OffsetReach), 0};
}

Vector2 FloatingElement::TargetElement::GetPosition(const Frame& frame) const {
    return Target ? FloatingElement::GetPosition(Target->Position(), Offset, frame, Space) : Vector2();
}

Vector2 FloatingElement::GetPosition(Vector3 position, Vector3 offset, const Frame& frame, CoordSpace space) {
    // A widget's offset is already in interface units and is added after the conversion; a world
    // offset is added before the point is projected.
    if (space == CoordSpace::UISpace) return frame.GetObject().ToLocal(position) + offset;
    Vector2 onScreen = GUISpaces::PositionConvert(position + offset, CoordSpace::WorldSpace, CoordSpace::ScreenSpace);
    return frame.ScreenToLocal(onScreen).value_or(Vector2());
}

const FloatingElement::TargetElement& FloatingElement::GetTarget(int index) const {
    static const TargetElement nullTarget;
    // Indices are clamped, so Follow may ask for the entry after the last one and gets the last
    // again.
    return targets.empty() ? nullTarget : targets[size_t(Clamp(index, 0, int(targets.size()) - 1))];
}

void FloatingElement::SetCurrentTarget(float value) {
    // The order of min and max matters: an empty list makes the upper bound -1, and max then
    // brings the result back to 0. With three targets, 5 becomes 2.
    currentTarget = std::max(0.f, std::min(value, float(targets.size()) - 1));
}

void FloatingElement::OnWake() {
    SceneObject& object = GetObject();
    // Among other widgets it must neither take their touches nor a place in their row.
    object.GetOrAddComponent<Group>().SetTouchable(false);
    object.GetOrAddComponent<LayoutElement>().SetIgnored(true);
    alphaTweener = GetComponent<TweenAlpha>();
    if (alphaTweener) alphaTweener->duration = AppearSeconds;
    ownCanvas = &object.GetOrAddComponent<Canvas>();
    ResetSorting();
}

void FloatingElement::OnEnable() {
    if (!alphaTweener) return;
    alphaTweener->SetTweenFactor(0);
    alphaTweener->PlayForward();
}

void FloatingElement::OnDespawned() {
    ResetSorting();
    GetObject().SetLocalRotation({});
    targets.clear();
    currentTarget = 0;
    IsActive = IsVisible = true;
}

void FloatingElement::Show() {
    OnShow();
    if (!alphaTweener) return;
    alphaTweener->PlayForward();
    alphaTweener->onFinished = {};
}

void FloatingElement::Hide() {
    OnHide();
    Despawn();
}

void FloatingElement::Set(SceneObject* target, Vector3 offset, EaseType easing) {
    // MoveAbove takes the maximum with the present sorting order, so one left from an earlier
    // target has to go first.
    ResetSorting();
    if (InterfaceFrameOf(target) && InterfaceFrameOf(target->Parent())) MoveAbove(*target);
    targets.clear();
    Add(target, offset, easing);
}

void FloatingElement::Add(SceneObject* target, Vector3 offset, EaseType easing) {
    targets.emplace_back(target, offset, easing);
}

void FloatingElement::ResetSorting() {
    if (!ownCanvas) return;
    ownCanvas->SetOverrideSorting(false);
    ownCanvas->SetSortingLayer(SortingLayer::UI);
    ownCanvas->SetSortingOrder(0);
}

void FloatingElement::MoveAbove(SceneObject& widget) {
    // The climb goes from the widget towards the outermost canvas, and below is the object the
    // pointer will be placed right after. A nested canvas makes it the branch that holds the
    // widget, a window makes it the window's last child. Outer layers overwrite the choice of
    // inner ones.
    SceneObject* below = &widget;
    for (SceneObject* branch = &widget; SceneObject* ancestor = branch->Parent(); branch = ancestor) {
        const Canvas* canvas = ancestor->GetComponent<Canvas>();
        if (canvas && !canvas->Parent()) break;
        if (canvas) below = branch;
        // A window is a layer too: further in, its lists would clip the pointer and its title cover it.
        else if (ancestor->GetComponent<WindowBase>()) below = ancestor->Children().back();

        if (!canvas || !canvas->OverridesSorting() || !ownCanvas) continue;
        // The layer ends as that of the outermost overriding canvas, but the order as the highest
        // met: 3 inside and 1 outside give 3. It starts at 0, so negative orders do not lower it.
        ownCanvas->SetOverrideSorting(true);
        ownCanvas->SetSortingLayer(canvas->GetSortingLayer());
        ownCanvas->SetSortingOrder(std::max(ownCanvas->SortingOrder(), canvas->SortingOrder()));
    }
    GetObject().SetParent(below->Parent(), Keep::Local);
    // Going last first keeps the index right when the pointer already stood before below. From
    // pointer, a, below the row becomes a, below, pointer; below is then at 1 and the pointer goes
    // to 2.
    GetObject().SetAsLastSibling();
    GetObject().SetSiblingIndex(below->SiblingIndex() + 1);
}

const Frame& FloatingElement::CanvasFrame() const { return Frame::Of(*GetObject().Parent()); }

bool FloatingElement::Follow() {
    // This comes before any use of the list, because OnUpdate and its overrides may reach into a
    // target without checking it.
    std::erase_if(targets, [](const TargetElement& entry) { return !entry.Target; });
    if (targets.empty()) return false;
    // A pointer that is not drawn keeps its targets and counts as alive, but is not moved.
    if (!IsActiveAndEnabled()) return true;
    int index = int(currentTarget);
    // At 1.5 this passes entries 1 and 2 with a mix of 0.5. After targets were dropped the index
    // may lie past the end, and GetTarget then gives the last entry for both.
    OnUpdate(GetTarget(index), GetTarget(index + 1), currentTarget - float(index));
    return true;
}

void FloatingElement::OnUpdate(const TargetElement& left, const TargetElement& right, float mix) {
    const Frame& frame = CanvasFrame();
    Vector2 place = left.GetPosition(frame);
    // Two entries for the same thing hold the left one's place for the whole step, even if their
    // offsets differ.
    if (left.Target != right.Target) place = Ease(left.Tweener, place, right.GetPosition(frame), mix);
    GetObject().SetLocalPosition({place, 0});
}
