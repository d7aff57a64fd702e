/*
 * Hands out pooled pointers, one for each owner, and decides which are drawn. Showing runs through
 * Replace, which removes the owner's old pointer and spawns another, then the pointer's own setup,
 * then Register, which files it by owner in spawns and by target in shown. SetActive and
 * SetVisible change flags on the pointers, and RefreshAnchors turns these into objects switched on
 * or off, at most one for each target. FollowAll moves the pointers and has the lost ones cleared.
 * All of this state is static and is emptied when the current instance is destroyed.
 */
#include "ui/pointers/FloatingGUI.h"

#include "core/IObjectGetter.h"
#include "core/ISizeDefine.h"
#include "engine/object/Fields.h"
#include "ui/pointers/FloatingFrame.h"
#include "ui/pointers/TutorialArrow.h"
#include "ui/pointers/TutorialHand.h"

FIELDS(FloatingGUI)

namespace {

constexpr float HandScale = 0.5f;

SceneObject* ObjectOf(const IObjectGetter* entity) { return entity ? entity->GetGameObject() : nullptr; }

Vector3 GrownBy(const IObjectGetter* entity, Vector3 offset) {
    auto* sized = dynamic_cast<const ISizeDefine*>(entity);
    // Taking the larger value for each axis keeps small things from pulling the offset in: an
    // offset of 1 grows to 3 with a size of 3, but stays 1 with a size of 0.5.
    return sized ? glm::max(offset, offset * sized->Size()) : offset;
}

bool IsHand(const FloatingElement* pointer) { return dynamic_cast<const TutorialHand*>(pointer); }

}

void FloatingGUI::Anchor::Refresh() const {
    // The first pointer in order of registration with both flags on is drawn, and the rest of this
    // target's pointers are switched off.
    bool taken = false;
    for (FloatingElement* pointer : Items) {
        if (!pointer) continue;
        bool drawn = !taken && pointer->IsActive && pointer->IsVisible;
        pointer->GetObject().SetActive(drawn);
        taken = taken || drawn;
    }
}

bool FloatingGUI::Anchor::Holds(const FloatingElement* pointer) const {
    return std::ranges::count(Items, pointer, &Spawned<FloatingElement>::Get) > 0;
}

void FloatingGUI::OnDestroy() {
    // If another FloatingGUI has already taken over in OnWake, the late end of the old one must
    // not wipe the state now in use.
    if (instance.Id() != Id()) return;
    spawns.clear();
    visibility.clear();
    shown.clear();
    active = nullptr;
    instance = nullptr;
}

template <class Pointer> Pointer* FloatingGUI::Replace(Owner owner, const SceneObject* target, std::string_view name) {
    // Hiding stands before the checks, so a failed showing still removes what the owner had.
    Hide(owner);
    Pool* pool = target && !target->IsDestroyed() ? Pool::Find("gui") : nullptr;
    SceneObject* object = pool ? pool->Spawn(name).Get() : nullptr;
    return object ? object->GetComponent<Pointer>() : nullptr;
}

void FloatingGUI::Register(Owner owner, FloatingElement& pointer) {
    spawns[owner.Key()] = &pointer;
    pointer.IsVisible = IsVisible(owner);
    // The target must have been set by now: its id is read here to find the anchor, and pointers
    // for the same target share one.
    auto anchor = std::ranges::find(shown, pointer.Target()->Id(), [](const Anchor& a) { return a.target.Id(); });
    if (anchor == shown.end()) anchor = shown.insert(anchor, {pointer.Target(), {}});
    anchor->Items.push_back(&pointer);
    SetActive(&pointer);
    // This has to follow SetActive, which switches the object on or off, because Follow does not
    // move a pointer that is off.
    pointer.Follow();
}

void FloatingGUI::HandBegin(Owner owner, SceneObject* target, EaseType easing, Vector3 offset) {
    auto* hand = Replace<TutorialHand>(owner, target, "FloatingHand");
    if (!hand) return;
    hand->GetObject().SetLocalScale(Vector3(HandScale));
    hand->Show();
    hand->Set(target, offset, easing);
    Register(owner, *hand);
    // Twice, so that it rests pressed for a step before it moves on.
    hand->Add(target, offset, easing);
}

void FloatingGUI::HandAppend(Owner owner, SceneObject* target, EaseType easing, Vector3 offset) {
    if (!target) return;
    if (FloatingElement* pointer = Get(owner)) pointer->Add(target, offset, easing);
    else HandBegin(owner, target, easing, offset);
}

void FloatingGUI::HandAppend(Owner owner, const IObjectGetter* entity, EaseType easing, Vector3 offset) {
    HandAppend(owner, ObjectOf(entity), easing, GrownBy(entity, offset));
}

void FloatingGUI::ArrowShow(Owner owner, SceneObject* target, Vector3 offset, float rotation) {
    auto* arrow = Replace<TutorialArrow>(owner, target, "FloatingArrow");
    if (!arrow) return;
    arrow->Show();
    arrow->Set(target, offset);
    // The space is known only after Set, which finds out whether the target is a widget. An upward
    // offset of 0.4 in the world counts as low and is replaced by 0.1 below; 0.8 is low too, but
    // keeps its height.
    const bool isLow =
        arrow->Space() == CoordSpace::WorldSpace && offset == AxisUp * offset.y && offset.y > 0 && offset.y < 1;
    // Any higher over a field, it would bob on the neighbour.
    constexpr float flat = 0.5f, onTheGround = 0.1f;
    if (isLow && offset.y <= flat) arrow->Set(target, AxisUp * onTheGround);
    arrow->Aim(rotation, isLow || offset == AxisUp || offset == -AxisUp);
    Register(owner, *arrow);
}

void FloatingGUI::ArrowShow(Owner owner, const IObjectGetter* entity, Vector3 offset, float rotation) {
    auto* sized = dynamic_cast<const ISizeDefine*>(entity);
    // The cap comes before the growth. A height of 0.4 cuts the offset to 0.4, and GrownBy keeps
    // it, as 0.4 * 0.4 is less; a height of 3 leaves 1, which grows to 3.
    if (sized && offset == AxisUp) offset.y = std::min(offset.y, sized->Size().y);
    ArrowShow(owner, ObjectOf(entity), GrownBy(entity, offset), rotation);
}

void FloatingGUI::FrameShow(Owner owner, SceneObject* target, Vector3 offset, Vector4 padding, float rotation,
                            bool arrowOn, bool handOn) {
    auto* frame = Replace<FloatingFrame>(owner, target, "FloatingFrame");
    if (!frame) return;
    frame->Show();
    frame->Padding = padding;
    frame->Set(target, offset);
    frame->SetRotation(rotation);
    frame->SetMode(arrowOn, handOn);
    Register(owner, *frame);
}

void FloatingGUI::FrameShow(Owner owner, const IObjectGetter* entity, Vector3 offset, Vector4 padding, float rotation,
                            bool arrowOn, bool handOn) {
    FrameShow(owner, ObjectOf(entity), offset, padding, rotation, arrowOn, handOn);
}

void FloatingGUI::Hide(Owner owner) {
    auto entry = spawns.extract(owner.Key());
    if (!entry) return;
    FloatingElement* pointer = entry.mapped();
    // Pointers that are already gone are swept from every anchor along with this one, and then the
    // anchors left empty.
    for (Anchor& anchor : shown)
        std::erase_if(anchor.Items, [&](const FloatingElement* item) { return !item || item == pointer; });
    std::erase_if(shown, [](const Anchor& anchor) { return anchor.Items.empty(); });
    if (pointer) pointer->Hide();
    // While one is still singled out the flags stand, and only the drawing is brought up to date.
    // Otherwise SetActive raises every flag, so that each target can draw its first visible
    // pointer.
    if (active) RefreshAnchors();
    else SetActive();
}

FloatingElement* FloatingGUI::Get(Owner owner) {
    auto found = spawns.find(owner.Key());
    return found == spawns.end() ? nullptr : found->second.Get();
}

SceneObject* FloatingGUI::GetTarget(Owner owner) {
    FloatingElement* pointer = Get(owner);
    return pointer ? pointer->Target() : nullptr;
}

void FloatingGUI::Beckon() {
    for (auto& [key, pointer] : spawns)
        if (auto* arrow = dynamic_cast<TutorialArrow*>(pointer.Get())) arrow->Jump();
}

void FloatingGUI::SetActive(FloatingElement* pointer) {
    if (!pointer || pointer == active) return;
    // An arrow or frame that arrives while a hand is singled out only gets its flag lowered, and
    // the hand stays active. Another hand takes over.
    if (IsHand(active) && !IsHand(pointer)) {
        pointer->IsActive = false;
    } else {
        // All flags go down before one goes up, so exactly one pointer can pass Refresh.
        for (auto& [key, other] : spawns)
            if (other) other->IsActive = false;
        pointer->IsActive = true;
        active = pointer;
    }
    RefreshAnchors();
}

void FloatingGUI::SetActive() {
    active = nullptr;
    for (auto& [key, pointer] : spawns)
        if (pointer) pointer->IsActive = true;
    RefreshAnchors();
}

void FloatingGUI::SetVisible(Owner owner, bool visible) {
    // Switches are kept by id and can outlast their owners, so each call first drops those whose
    // owner is gone.
    std::erase_if(visibility, [](const auto& entry) { return !Ref<Object>::FromId(entry.first); });
    visibility[owner.Key()] = visible;
    if (FloatingElement* pointer = Get(owner)) pointer->IsVisible = visible;
    RefreshAnchors();
}

bool FloatingGUI::IsVisible(Owner owner) {
    auto found = visibility.find(owner.Key());
    // An owner without an entry counts as visible.
    return found == visibility.end() || found->second;
}

void FloatingGUI::RefreshAnchors() {
    for (const Anchor& anchor : shown) anchor.Refresh();
}

void FloatingGUI::CheckUnused() {
    // The owners are collected first and hidden afterwards, because Hide erases from spawns and
    // shown, which these loops are still walking.
    std::vector<Owner> unused;
    for (auto& [key, pointer] : spawns) {
        auto hasLostIt = [&](const Anchor& anchor) { return !anchor.target && anchor.Holds(pointer); };
        if (!pointer || std::ranges::any_of(shown, hasLostIt)) unused.push_back(Ref<Object>::FromId(key));
    }
    for (Owner owner : unused) Hide(owner);
}

void FloatingGUI::FollowAll() {
    bool anyLost = false;
    for (auto& [key, pointer] : spawns)
        if (!pointer || !pointer->Follow()) anyLost = true;
    if (!anyLost) return;
    // Hiding the lost ones can switch on pointers that the first round passed over as inactive, so
    // they need a round of their own to be in place this frame.
    CheckUnused();
    // Those that are drawn in their stead.
    for (auto& [key, pointer] : spawns)
        if (pointer) pointer->Follow();
}
