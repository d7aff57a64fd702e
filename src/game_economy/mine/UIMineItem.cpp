/*
 * Shows one loose ore and moves it frame by frame, either in a bouncing fall or in an arc to the
 * counter. Move and PlayGather start a routine and return its handle, so a caller can wait for the
 * end or go on at once. PlayGather is final for the view: its routine ends by destroying the
 * object, and so does disabling it on the way.
 */
#include "game_economy/mine/UIMineItem.h"

#include "engine/anim/Easing.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "presentation/effects/AudioController.h"
#include "presentation/switching/Materials.h"
#include "state/items/ItemData.h"
#include "ui/counters/ResourceIndicator.h"

FIELDS(UIMineItem, ItemImage, GatherSound)

void UIMineItem::Init(const EntityMine::SharedOre& ore) {
    target = ore;
    if (!ItemImage) return;
    const ItemData* kind = ore->Container.empty() ? nullptr : ore->Container.front().Data();
    ItemImage->SetSprite(kind ? kind->icon.Get() : nullptr);
}

void UIMineItem::OnDisable() {
    if (isGathered) return Destroy(&GetObject());
    // A fall that was cut short leaves the view at the origin of its parent.
    if (std::exchange(isFalling, false)) GetObject().SetLocalPosition({});
}

// Falling

RoutineHandle UIMineItem::Move(Vector3 start, Vector3 end, float time) {
    StartRoutine(moveRoutine, Fall(start, end, time));
    return moveRoutine;
}

Routine UIMineItem::Fall(Vector3 start, Vector3 end, float time) {
    isFalling = true;
    // Starts upward, so that the first step down doesn't count as a landing. A change from -1 to 1
    // is a bounce and sounds; from 1 to -1 is its peak and stays silent.
    float direction = 1;
    for (float share = 0; share < 1; co_await NextFrame()) {
        // The time must be above zero, as it is divided by.
        share = std::min(1.f, share + Clock::Delta() / time);
        const Vector3 place = Ease(EaseType::EaseOutBounce, start, end, share);
        const float newDirection = glm::sign(place.y - GetObject().LocalPosition().y);
        // It has landed when it no longer goes down.
        if (newDirection != direction && direction < 0 && !GatherSound.empty()) AudioController::Play(GatherSound);
        direction = newDirection;
        GetObject().SetLocalPosition(place);
    }
    if (!GatherSound.empty()) AudioController::Play(GatherSound);
    isFalling = false;
}

// Flying to the counter

RoutineHandle UIMineItem::PlayGather(ResourceIndicator& counter) {
    isGathered = true;
    StartRoutine(playGatherRoutine, PlayGatherAnimator(&counter));
    return playGatherRoutine;
}

Routine UIMineItem::PlayGatherAnimator(Ref<ResourceIndicator> counter) {
    constexpr float unit = Canvas::UnitsPerWorldUnit, arcHeight = 3 * unit, shrinkingShare = 0.25f;
    // Both are now placed in the same parent, so their local positions can be compared; the start
    // must be read after this.
    GetObject().SetParent(counter->GetObject().Parent());
    for (Image* image : GetObject().GetComponentsBelow<Image>())
        image->SetMaterial(Materials::Get(MaterialType::UIPostDraw));

    const Vector3 start = GetObject().LocalPosition();
    for (float share = 0; share < 1 && counter; co_await NextFrame()) {
        share = std::min(1.f, share + Clock::Delta());
        // Read anew in each frame, so the flight follows a counter that moves.
        const Vector3 end = counter->GetObject().LocalPosition() + AxisUp * unit;
        // The sine is 0 at both ends and 1 halfway, where the ore is 3 world units above the
        // straight line.
        GetObject().SetLocalPosition(Lerp(start, end, share) +
                                     AxisUp * (arcHeight * std::sin(std::numbers::pi_v<float> * share)));
        // Full size until a share of 0.75, then down to nothing: at 0.875 it is 0.125 / 0.25 =
        // 0.5.
        GetObject().SetLocalScale(Vector3(std::min(1.f, (1 - share) / shrinkingShare)));
    }
    if (!GatherSound.empty()) AudioController::Play(GatherSound);
    if (counter) counter->FinalPulse();
    Destroy(&GetObject());
}
