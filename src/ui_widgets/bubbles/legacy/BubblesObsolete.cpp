/*
 * Copies templates held by the instance in the scene and fills in each copy with its picture, tap
 * action, text, progress or yard. Functions whose names begin with B give single bubbles;
 * ShowCancel, ShowConfirm and ShowIcon put such a bubble into a group under a fixed key, by which
 * the group is later found or hidden. OnWake must have stored the instance before a template is
 * read. A copy that could not be made is null, and the factories test for that before they fill it
 * in.
 */
#include "ui_widgets/bubbles/legacy/BubblesObsolete.h"

#include "camera/bubbles/BubbleClearance.h"
#include "camera/bubbles/BubbleFill.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/BubbleText.h"
#include "core/ExIcons.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "entities/producers/AnimalBubble.h"
#include "presentation/animators/RandomAnimator.h"
#include "ui_widgets/bubbles/BubbleButton.h"

FIELDS(BubblesObsolete, BubbleIconPrefab, BubbleProgressPrefab, BubbleCustomButtonPrefab, BubbleButtonIconPrefab,
       ZzzBubblePrefab, BubbleSmile, BubbleShinePrefab, BubbleText, BubbleDropPrefab, BubbleClock, AnimalBubble)

namespace {

// Showing and hiding must use the same key, or the group is not found again.
constexpr std::string_view CancelKey = "Cancel", ConfirmKey = "Confirm", IconKey = "_icon";
constexpr float ConfirmLift = 1.15f, ShineDepth = 0.1f;

// The shared path of the icon factories. A button is added only where there is an action, so an
// icon without one gets no BubbleButton here.
BubbleIcon* Clickable(const SceneObject* original, Sprite* sprite, Callback<> onClick) {
    auto* bubble = Bubbles::BPrefab<BubbleIcon>(original);
    if (bubble && onClick) ExBubbleButton::AddOnClick(bubble, std::move(onClick));
    return bubble ? bubble->Init(sprite) : nullptr;
}

// Neighbours don't move in step. Whoever waits is the factory, since a bubble's routines end as it joins its group.
Routine StartOutOfStep(Ref<Animator> animator) {
    animator->CrossFade("start", 0);
    co_await Seconds(Random::Value());
    // The animator may be gone after the wait, so the reference is tested again.
    if (animator) animator->CrossFade("on", 0);
}

}

// Neither constructor is explicit, so callers can pass a sprite or a shared icon directly where a
// Picture is wanted.
BubblesObsolete::Picture::Picture(const Icons& icon) : sprite(ExIcons::GetSprite(icon)) {}

Bubble* BubblesObsolete::BPrefab(const SceneObject* original) { return Bubbles::BPrefab(original); }
Bubble* BubblesObsolete::BClock() { return BPrefab(instance->BubbleClock); }
Bubble* BubblesObsolete::BSmile() { return BPrefab(instance->BubbleSmile); }

BubbleText* BubblesObsolete::BText(float bonus) {
    // The leading colons name the class; inside BubblesObsolete the bare name means the template
    // field.
    auto* bubble = Bubbles::BPrefab<::BubbleText>(instance->BubbleText.Get());
    if (bubble) bubble->Set(bonus);
    return bubble;
}

Bubble* BubblesObsolete::BZzz(float period, float scale) {
    Bubble* bubble = BPrefab(instance->ZzzBubblePrefab);
    // Period and scale go to the animator found below the bubble, not to the bubble itself;
    // without such an animator both are ignored.
    if (auto* sleeper = bubble ? bubble->GetObject().GetComponentBelow<RandomAnimator>(true) : nullptr) {
        sleeper->SetTriggerInterval(period);
        sleeper->GetObject().SetLocalScale(Vector3(scale));
    }
    return bubble;
}

BubbleIcon* BubblesObsolete::BIcon(Picture icon, Callback<> onClick) {
    return Clickable(instance->BubbleIconPrefab, icon.sprite, std::move(onClick));
}

BubbleIcon* BubblesObsolete::BButton(Picture icon, Callback<> onClick) {
    return Clickable(instance->BubbleButtonIconPrefab, icon.sprite, std::move(onClick));
}

BubbleIcon* BubblesObsolete::BCustom(Picture icon, Callback<> onClick) {
    return Clickable(instance->BubbleCustomButtonPrefab, icon.sprite, std::move(onClick));
}

BubbleIcon* BubblesObsolete::BDrop(Picture icon, Callback<> onClick) {
    BubbleIcon* bubble = Clickable(instance->BubbleDropPrefab, icon.sprite, std::move(onClick));
    if (auto* animator = bubble ? bubble->GetComponent<Animator>() : nullptr)
        instance->StartRoutine(StartOutOfStep(animator));
    return bubble;
}

BubbleFill* BubblesObsolete::BProgress(float progress) {
    auto* bubble = Bubbles::BPrefab<BubbleFill>(instance->BubbleProgressPrefab.Get());
    if (bubble) bubble->Set(progress);
    return bubble;
}

// The bar starts at 0 and moves when the event next fires, not at once to a value reached earlier.
// The cast picks the overload of Set that takes a float.
BubbleFill* BubblesObsolete::BProgress(Event<float>& progress) {
    BubbleFill* bubble = BProgress(0.f);
    if (bubble) progress.Add<static_cast<void (BubbleFill::*)(float)>(&BubbleFill::Set)>(bubble);
    return bubble;
}

AnimalBubble* BubblesObsolete::BAnimal(EntityYard* yard) {
    auto* bubble = Bubbles::BPrefab<::AnimalBubble>(instance->AnimalBubble.Get());
    if (bubble) bubble->Init(yard);
    return bubble;
}

BubbleGroup* BubblesObsolete::ShowCancel(SceneObject* root, Callback<> onCancel) {
    // Returning here comes before BButton, so no loose copy is made. The new action is dropped,
    // and the button that is already shown keeps its own.
    if (BubbleGroup* shown = Bubbles::Get(root, CancelKey)) return shown;
    return Bubbles::ShowCustom(root, CancelKey, {BButton(Icons::cancel, std::move(onCancel))});
}

BubbleGroup* BubblesObsolete::ShowConfirm(SceneObject* root, Callback<> doFlip) {
    // As in ShowCancel, a group that is already there keeps its first action, and it is not placed
    // anew.
    if (BubbleGroup* shown = Bubbles::Get(root, ConfirmKey)) return shown;
    BubbleGroup* group = Bubbles::ShowCustom(root, ConfirmKey, {BButton(Icons::flip, std::move(doFlip))});
    if (!group) return nullptr;
    BubbleClearance::Release(*group);
    group->GetObject().SetLocalPosition(AxisUp * ConfirmLift);
    return group;
}

void BubblesObsolete::HideConfirm(SceneObject* root) { Bubbles::Hide(root, ConfirmKey); }

// Unlike ShowCancel and ShowConfirm, it does not look for a group first and makes a new bubble
// with each call.
BubbleGroup* BubblesObsolete::ShowIcon(SceneObject* root, Picture icon, Callback<> onConfirm) {
    return Bubbles::ShowCustom(root, IconKey, {BIcon(icon, std::move(onConfirm))});
}

BubbleGroup* BubblesObsolete::ShowIcon(SceneObject* root, Picture icon, float destroyIn, Callback<> onConfirm) {
    BubbleGroup* group = ShowIcon(root, icon, std::move(onConfirm));
    if (group) group->RemoveGroup(destroyIn);
    return group;
}

void BubblesObsolete::HideIcon(SceneObject* root) { Bubbles::Hide(root, IconKey); }

SceneObject* BubblesObsolete::GetShine() { return instance->BubbleShinePrefab; }

// The shine is put directly under the root without a group or key, so HideIcon and HideConfirm do
// not look for it. Each call adds another one, and the caller gets the pointer to it.
SceneObject* BubblesObsolete::ShowShine(SceneObject* root) {
    if (!GetShine()) return nullptr;
    SceneObject& shine = Instantiate(*GetShine(), root);
    shine.SetLocalPosition(AxisForward * ShineDepth);
    // Replaces whatever scale the template had.
    shine.SetLocalScale(Vector3(1));
    return &shine;
}

BubbleButton* BubblesObsolete::ButtonOfPair(SceneObject* root, size_t fromRight) {
    auto pair = Bubbles::GetBubbles<BubbleIcon>(root);
    // The test for exactly two keeps the index, 0 or 1, in range. Null also comes back for an icon
    // of the pair that has no BubbleButton.
    return pair.size() == 2 ? pair[fromRight]->GetComponent<BubbleButton>() : nullptr;
}
