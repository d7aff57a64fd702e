/*
 * Keeps a row of bubbles in order, spaces them, and destroys itself after the last. A removal
 * marks the bubble as leaving and hides it; FinishRemoval then takes it off the list, closes the
 * gap if asked, and calls DoRemove when none is left. Changes of position are gathered in
 * requireUpdate and carried out in one pass at the end of the frame. Until a destruction that was
 * ordered is carried out, Add can still call it off through Revive.
 */
#include "camera/bubbles/BubbleGroup.h"

#include "camera/bubbles/BubbleNode.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"

FIELDS(BubbleGroup)

// A destruction that was ordered can't be called off, so this is destroyed in the group's place, and takes it along.
class BubbleGroup::PendingDestruction : public Object {
public:
    Ref<SceneObject> target;

private:
    void OnRelease() override { DestroyNow(target); }
};

static Routine HideLater(Ref<Bubble> bubble, float delay) {
    co_await Seconds(delay);
    RoutineHandle hiding = bubble->Hide();
    co_await hiding;
}

BubbleNode* BubbleGroup::Owner() const { return owner; }

const std::vector<Ref<Bubble>>& BubbleGroup::GetBubbles() const {
    // Reading the list can shorten it, so an index is good only after a fresh Count.
    std::erase(bubbles, nullptr);
    return bubbles;
}

void BubbleGroup::Add(Bubble& bubble) {
    // Before Revive: if the bubble was this group's only one, Forget orders the group's
    // destruction, and Revive calls it off.
    if (bubble.owner) bubble.owner->Forget(bubble);
    Revive();
    SceneObject& object = bubble.GetObject();
    // Before SetActive, whose OnDisable would otherwise finish an old removal.
    bubble.leaving = Bubble::Leaving::No;
    object.SetActive(false);
    bubble.owner = this;
    object.SetParent(&GetObject(), Keep::Local);
    bubble.Place({});
    bubbles.push_back(&bubble);
    hadBubbles = true;
    bubble.Show();
    UpdatePositionsDelayed();
}

void BubbleGroup::Revive() {
    if (destruction) destruction->target = nullptr;
    if (!std::exchange(isRemoved, false)) return;
    removal.Stop();
    // RemoveGroup had them leave gaps; now that the group stays, the others are to close up.
    for (Bubble* bubble : GetBubbles())
        if (bubble->leaving != Bubble::Leaving::No) bubble->leaving = Bubble::Leaving::CloseGap;
}

RoutineHandle BubbleGroup::RemoveBubble(Bubble* bubble, float delay, bool updatePositions) {
    if (!bubble) return {};
    // Before Hide, which may disable the bubble at once, and OnDisable goes by this mark.
    bubble->leaving = updatePositions ? Bubble::Leaving::CloseGap : Bubble::Leaving::LeaveGap;
    RoutineHandle hiding;
    if (bubble->IsActiveAndEnabled()) {
        bubble->hidingLater.Stop();
        hiding = delay > 0 ? bubble->hidingLater = bubble->StartRoutine(HideLater(bubble, delay)) : bubble->Hide();
    }
    if (!hiding) FinishRemoval(*bubble);
    return hiding;
}

void BubbleGroup::FinishRemoval(Bubble& bubble) {
    // May be called twice for one bubble, by OnDisable and by RemoveBubble; the second call finds
    // nothing to erase.
    if (!std::erase(bubbles, &bubble)) return;
    if (Pool* pool = Pool::Of(bubble.GetObject())) {
        // A pooled bubble isn't destroyed, so OnRemove is raised by hand, and without an owner its
        // OnDisable no longer calls back. A destroyed one raises it in OnDestroy.
        bubble.owner = nullptr;
        bubble.OnRemove();
        pool->Despawn(&bubble.GetObject());
    } else {
        Destroy(&bubble.GetObject());
    }
    if (bubble.leaving == Bubble::Leaving::CloseGap) UpdatePositionsDelayed();
    if (Count() == 0) DoRemove();
}

void BubbleGroup::Forget(Bubble& bubble) {
    if (std::erase(bubbles, &bubble) && Count() == 0) DoRemove();
}

void BubbleGroup::ClearBubbles() {
    // Over a copy, since a bubble that hides at once is erased from the list during the loop.
    for (Bubble* bubble : std::vector(GetBubbles())) RemoveBubble(bubble);
}

RoutineHandle BubbleGroup::RemoveGroup(float delay, float animationDelay) {
    isRemoved = true;
    // Carries out a pending pass first, while the bubbles that are to go still count.
    UpdatePositions();
    // Only a bubble that gives a routine puts off the next: with the defaults, three of them start
    // after 0, 0.1 and 0.2 seconds.
    for (Bubble* bubble : std::vector(GetBubbles()))
        if (RemoveBubble(bubble, delay, false)) delay += animationDelay;
    if (Count() == 0 || !IsActiveAndEnabled()) {
        DoRemove();
        return {};
    }
    StartRoutine(removal, RemoveWhenEmpty());
    return removal;
}

Routine BubbleGroup::RemoveWhenEmpty() {
    while (Count() > 0) co_await NextFrame();
    DoRemove();
}

void BubbleGroup::RemoveGroupForced() {
    isRemoved = true;
    DestroyNow(&GetObject());
}

void BubbleGroup::DoRemove() {
    // One pending object serves repeated orders; after Revive has emptied its target, a new order
    // fills it again.
    if (!destruction) {
        destruction = Make<PendingDestruction>().Release();
        Destroy(destruction);
    }
    destruction->target = &GetObject();
}

void BubbleGroup::SetBubblePositions(PositionCalculator calculator) {
    positionCalculatorOverridden = std::move(calculator);
    if (Count() > 0) UpdatePositionsDelayed();
}

BubblePose BubbleGroup::GetBubblePosition(int index, int count) const {
    return positionCalculatorOverridden ? positionCalculatorOverridden(index, count)
                                        : Bubbles::CalculateBubblePosition(index, count);
}

void BubbleGroup::UpdatePositionsDelayed() {
    // The flag is set even while the group is inactive; OnEnable then makes the pass. Further
    // calls before it add no second routine.
    if (!std::exchange(requireUpdate, true) && IsActiveAndEnabled()) StartRoutine(UpdatePositionsAtEndOfFrame());
}

Routine BubbleGroup::UpdatePositionsAtEndOfFrame() {
    co_await EndOfFrame();
    UpdatePositions();
}

void BubbleGroup::UpdatePositions(bool forceInstant) {
    if (!std::exchange(requireUpdate, false)) return;
    for (int count = Count(), index = count; index-- > 0;) {
        Bubble& bubble = *bubbles[size_t(index)];
        BubblePose pose = GetBubblePosition(index, count);
        if (forceInstant || !bubble.IsActiveAndEnabled()) bubble.Place(pose);
        else bubble.MoveTo(pose);
    }
}

void BubbleGroup::OnEnable() {
    // A new group has no bubbles yet when first enabled, and hadBubbles keeps it from being
    // removed for that.
    if (hadBubbles && Count() == 0) DoRemove();
    UpdatePositions(true);
    OnShow(*this);
}

// The parent's signs cancel its mirror.
void BubbleGroup::OnLateFrame() {
    Vector3 scale(Bubbles::GetBubblesScale());
    if (SceneObject* parent = GetObject().Parent()) {
        Vector3 above = parent->WorldScale();
        // With a bubble scale of 2 under a parent mirrored to -1 in x, the local x becomes -2, and
        // the two signs make it positive again.
        for (int axis = 0; axis < 3; ++axis)
            if (above[axis] < 0) scale[axis] = -scale[axis];
    }
    GetObject().SetLocalScale(scale);
}

void BubbleGroup::OnDisable() {
    OnHide(*this);
    // RemoveWhenEmpty can't go on while the group is disabled, so the removal is ordered here.
    if (isRemoved) DoRemove();
}

void BubbleGroup::OnDestroy() {
    for (Bubble* bubble : GetBubbles()) Destroy(&bubble->GetObject());
    OnRemove(*this);
}
