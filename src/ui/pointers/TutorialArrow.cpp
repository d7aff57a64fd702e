/*
 * Draws an arrow that bobs at its target and can be made to jump. The base class and Aim place and
 * turn the root object, while Bob moves and scales only the picture inside it, so neither disturbs
 * the other. For targets in the world, OnUpdate also hides the picture behind a covering window
 * background and lifts the arrow over the target's bubbles. A tweener on the root drives Bob back
 * and forth.
 */
#include "ui/pointers/TutorialArrow.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/Bubbles.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Clock.h"
#include "engine/ui/Frame.h"
#include "presentation/tweens/FloatLinearTweener.h"
#include "ui/windows/WindowBackground.h"

FIELDS(TutorialArrow, tweenerCurve, fromScale, toScale, fromPosition, toPosition)

static constexpr float BobLegsPerSecond = 2;
static constexpr float JumpSeconds = 0.5f, JumpHeight = 50, JumpGrowth = 0.3f;

void TutorialArrow::Aim(float rotation, bool byTip) {
    isByTip = byTip;
    isUpright = rotation == 0;
    GetObject().SetLocalEuler({0, 0, rotation});
    // With the pivot on the lower edge the tip stands on the target's point; otherwise the
    // picture's middle does.
    Frame::Of(Picture()).SetPivot({0.5f, byTip ? 0 : 0.5f});
}

void TutorialArrow::OnUpdate(const TargetElement& left, const TargetElement& right, float mix) {
    // The base sets the position first, since RiseAbove reads it and corrects it.
    Base::OnUpdate(left, right, mix);
    using Mode = WindowBackground::Mode;
    const WindowBackground* background = WindowBackground::Instance();
    constexpr float flat = 0.5f;
    const bool isInWorld = left.Space == CoordSpace::WorldSpace;
    const bool isCovered = isInWorld && background && HasAny(background->GetMode(), Mode::Solid | Mode::Vignette);
    Picture().SetActive(!isCovered);
    const bool isAbove = left.Offset.x == 0 && left.Offset.z == 0 && left.Offset.y > 0;
    if (isInWorld && isUpright && isAbove) RiseAbove(*left.Target, left.Offset.y < flat);
}

// From the anchor, in the world.
static float HeightOf(const BubbleGroup& bubbles) {
    constexpr float usual = 1.3f;
    float height = 0;
    for (const Bubble* bubble : bubbles.GetBubbles()) {
        if (!bubble) continue;
        const auto* touched = bubble->GetComponent<BoxCollider>();
        // This is the top edge of the collider: a centre at 1 and a height of 1 give 1.5.
        const float own = touched ? touched->center.y + touched->size.y / 2 : usual;
        height = std::max(height, own * bubble->GetObject().LocalScale().y);
    }
    return height * Bubbles::GetBubblesScale();
}

void TutorialArrow::RiseAbove(const SceneObject& thing, bool isFlat) {
    const SceneObject* anchor =
        thing.Name() == Bubbles::BubbleNodeName ? &thing : thing.FindChild(Bubbles::BubbleNodeName);
    const auto* bubbles = anchor ? anchor->GetComponent<BubbleNode>() : nullptr;
    if (!bubbles) return;
    // Seen from afar they are as high as a house: hidden ones would lift it to the next building.
    const BubbleGroup* shown = anchor->IsActive() ? bubbles->GroupGetActive() : nullptr;
    // Flat things have no sign, and their bubbles hang high over them.
    if (isFlat && !shown) return;
    const float height = shown ? HeightOf(*shown) : 0;
    // Without shown bubbles the height is 0, and this is the place of the anchor itself.
    const float least = GetPosition(anchor->Position(), AxisUp * height, CanvasFrame(), CoordSpace::WorldSpace).y;
    Vector3 place = GetObject().LocalPosition();
    // With the pivot in the middle, the tip lies half a picture lower. At 100 with a height of 40
    // it is at 80; if 90 is the least, the arrow goes up by 10 to 110. It is never lowered.
    const float tip = place.y - (isByTip ? 0 : Frame::Of(Picture()).Size().y / 2);
    if (tip >= least) return;
    place.y += least - tip;
    GetObject().SetLocalPosition(place);
}

void TutorialArrow::OnEnable() {
    Base::OnEnable();
    // Each enabling adds a tweener, so the one from the last time has to go, or two would drive
    // Bob.
    DestroyNow(tweener);
    SetupTweener();
}

// Not on the picture, which a window hides: that would end the run for good.
void TutorialArrow::SetupTweener() {
    tweener = &GetObject().AddComponent<FloatLinearTweener>();
    tweener->Set(0, 0, 1, BobLegsPerSecond, BobLegsPerSecond, {this, [this](float value) { Bob(value); }},
                 {this, [this](bool wasForward) { wasForward ? tweener->PlayReverse() : tweener->PlayForward(); }});
    // Puts the picture at its starting pose before the tweener's first step.
    Bob(0);
    tweener->PlayForward();
}

void TutorialArrow::Jump() {
    // A jump under way is not restarted; another can begin once its 0.5 seconds are over.
    if (Clock::Now() >= jumpBegan + JumpSeconds) jumpBegan = Clock::Now();
}

void TutorialArrow::Bob(float value) {
    float share = Clamp01(tweenerCurve.IsEmpty() ? value : tweenerCurve.Evaluate(value));
    // Half a sine wave: 0.25 seconds in, jump is 1, and the picture is 50 higher and 1.3 times as
    // large. Afterwards the clamp holds the sine at its end, practically 0.
    float jump = std::sin(Clamp01(float(Clock::Now() - jumpBegan) / JumpSeconds) * std::numbers::pi_v<float>);
    Picture().SetLocalScale(Lerp(fromScale, toScale, share) * (1 + JumpGrowth * jump));
    Picture().SetLocalPosition(Lerp(fromPosition, toPosition, share) + AxisUp * (JumpHeight * jump));
}
