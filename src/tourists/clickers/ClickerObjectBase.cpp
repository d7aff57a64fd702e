/*
 * Scales the object up when it appears and through a hop down to nothing when it is collected,
 * with the collider off during both. The end of the appearance tween turns taps on, and leaving
 * removes that callback first. The scale and the clickable flag are noted on waking, so that a
 * pooled object can be put back for its next user.
 */
#include "tourists/clickers/ClickerObjectBase.h"

#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "presentation/effects/EffectsImplementation.h"
#include "presentation/tweens/TweenScaleMulti.h"
#include "world/map/LayersManager.h"

FIELDS(ClickerObjectBase, cldr, isClickable)

static EventDelegate EndOfAppearance(ClickerObjectBase* object) {
    return EventDelegate::Of<&ClickerObjectBase::MakeItClickableAgain>(object);
}

void ClickerObjectBase::OnObjectCreated() {
    if (!cldr) cldr = GetObject().GetComponentBelow<BoxCollider>(true);
    GetObject().SetLayer(LayersManager::clickerLayer);
    if (cldr) cldr->GetObject().SetLayer(LayersManager::clickerLayer);
    initialScale = GetObject().LocalScale();
    // Kept apart from isClickable, which the appearance and the leaving both overwrite.
    wokeClickable = isClickable;
    SetIsClickable(isClickable);
}

void ClickerObjectBase::Reset() {
    cldr = GetObject().GetComponentBelow<BoxCollider>(true);
    if (!cldr) cldr = &GetObject().AddComponent<BoxCollider>();
    cldr->isTrigger = true;
    SetIsClickable(isClickable);
}

void ClickerObjectBase::SetIsClickable(bool value) {
    isClickable = value;
    if (cldr) cldr->SetEnabled(value);
}

void ClickerObjectBase::OnInit() {
    constexpr float seconds = 0.3f;
    SetIsClickable(false);
    // The stages are multiples of the initial scale: an object of scale 2 goes through 0.2 and 2.2
    // to 2.
    TweenScaleMulti::Begin(GetObject(), seconds, initialScale, {Vector3(0.1f), Vector3(1.1f), Vector3(1)})
        ->SetOnFinished(EndOfAppearance(this));
}

void ClickerObjectBase::StopTakingTaps() {
    SetIsClickable(false);
    // If the appearance were still running, its end would turn the collider on again while the
    // object leaves.
    if (auto* tween = GetComponent<TweenScaleMulti>()) tween->RemoveOnFinished(EndOfAppearance(this));
}

void ClickerObjectBase::OnCollected() {
    Leave({Vector3(1), {1.2f, 0.9f, 1.2f}, {1.15f, 0.95f, 1.15f}, Vector3(1.1f), Vector3(1), Vector3(0)}, 0.5f, 1);
}

void ClickerObjectBase::Leave(ScaleStages stages, float seconds, float secondsUntilGone) {
    StopTakingTaps();
    // The tween itself keeps a mirrored object mirrored.
    Vector3 scale = GetObject().LocalScale();
    scale.x = std::abs(scale.x);
    TweenScaleMulti::Begin(GetObject(), seconds, scale, stages);
    // secondsUntilGone has to be the longer of the two, or the object goes before its puff is due.
    // The ordinary collect has 1 against 0.5.
    CallTimeout([this] { PlayPuff(); }, seconds);

    if (Pool* pool = OwnPool()) pool->Despawn(&GetObject(), secondsUntilGone);
    else Destroy(&GetObject(), secondsUntilGone);
}

Pool* ClickerObjectBase::OwnPool() const {
    Pool* pool = Pool::Of(GetObject());
    return pool && pool->GetObject().Name() == PoolName ? pool : nullptr;
}

void ClickerObjectBase::Despawn() {
    if (Pool* pool = OwnPool()) pool->Despawn(&GetObject());
    else DestroyNow(&GetObject());
}

void ClickerObjectBase::OnDespawned() {
    StopTakingTaps();
    // A tween that is still running would go on writing over the scale restored below.
    if (auto* tween = GetComponent<TweenScaleMulti>()) tween->SetEnabled(false);
    GetObject().SetLocalScale(initialScale);
    SetIsClickable(wokeClickable);
}

Spawned<> ClickerObjectBase::PlayPuff(Vector3 position, std::string_view effectName) {
    return EffectsImplementation::SpawnEffect(position, effectName);
}
