/*
 * Shows, hides and moves a single bubble, and tells its group when it is gone. Hiding ends in
 * SetActive(false), whether or not an animation played, and OnDisable then does the rest: it
 * settles an unfinished move, raises OnHide and, if the bubble is leaving, has the group finish
 * the removal.
 */
#include "camera/bubbles/Bubble.h"

#include "camera/bubbles/BubbleGroup.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Easing.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"

FIELDS(Bubble, animations)

static constexpr std::string_view aHide = "Hide";
static constexpr float MoveSeconds = 1;

BubbleGroup* Bubble::Owner() const { return owner; }

void Bubble::Show() {
    // Only a hidden animator begins anew.
    if (isHiding && leaving == Leaving::No) GetObject().SetActive(false);
    GetObject().SetActive(true);
}

RoutineHandle Bubble::Hide() {
    bool gotHideAnimation = animations && (animations->HasParameter(aHide) || animations->HasState(aHide));
    // An inactive bubble can't play anything, so it too is hidden without a routine.
    if (!gotHideAnimation || !IsActiveAndEnabled()) {
        GetObject().SetActive(false);
        return {};
    }
    // A second call while it hides gives the routine already under way.
    if (!std::exchange(isHiding, true)) StartRoutine(hiding, PlayHide());
    return hiding;
}

Routine Bubble::PlayHide() {
    if (animations->HasParameter(aHide)) animations->SetTrigger(aHide);
    else animations->Play(aHide);
    // Its turn in this frame may be over, and the wait would go by the state before.
    animations->Update(0);
    co_await WaitForAnimationEnd(animations);
    GetObject().SetActive(false);
}

RoutineHandle Bubble::Remove(float delay, bool updatePositions) {
    return owner ? owner->RemoveBubble(this, delay, updatePositions) : RoutineHandle();
}

void Bubble::Place(BubblePose pose) {
    move.Stop();
    moveTarget.reset();
    GetObject().SetLocalPosition({pose.position, 0});
    SetRotation(pose.angle);
}

Routine Bubble::Move(BubblePose to) {
    BubblePose from{Vector2(GetObject().LocalPosition()), Rotation()};
    moveTarget = to;
    for (float progress = 0; progress < 1;) {
        progress += Clock::Delta() / MoveSeconds;
        // This easing overshoots at both ends, hence LerpUnclamped for the position.
        float share = Ease(EaseType::EaseInOutBack, progress);
        GetObject().SetLocalPosition({LerpUnclamped(from.position, to.position, share), 0});
        SetRotation(LerpAngle(from.angle, to.angle, share));
        co_await NextFrame();
    }
    // Also clears moveTarget, which is set only while a move is under way.
    Place(to);
}

void Bubble::OnDisable() {
    // When its anchor is hidden, the animation ends early, and the bubble would come back with the anchor.
    if (std::exchange(isHiding, false)) GetObject().SetActive(false);
    // The move doesn't go on while disabled, so the bubble takes its final place now.
    if (moveTarget) Place(*moveTarget);
    OnHide();
    if (owner && leaving != Leaving::No) owner->FinishRemoval(*this);
}

void Bubble::OnDestroy() {
    if (owner) owner->Forget(*this);
    OnRemove();
}
