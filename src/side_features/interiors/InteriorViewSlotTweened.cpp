/*
 * Adds tweens for colour, scale and position to a slot. SetPart lets the base place the piece,
 * notes that position and then either rests the tweens or plays a preview. Each effect sets all
 * three groups, playing those it uses and resting the others, so nothing of the effect before it
 * remains.
 */
#include "side_features/interiors/InteriorViewSlotTweened.h"

#include "engine/object/Fields.h"
#include "engine/ui/Frame.h"
#include "presentation/switching/Materials.h"
#include "presentation/tweens/TweenColor.h"
#include "presentation/tweens/TweenPosition.h"
#include "presentation/tweens/TweenScale.h"
#include "side_features/interiors/InteriorData.h"

FIELDS(InteriorViewSlotTweened, defaultColor, defaultMode, position, scale, color)

template <class Tween, class Value>
static void PlayBetween(Tween& tween, Value from, Value to, const SlotEffects::Settings& settings,
                        UITweener::Style style) {
    tween.SetEnabled(false);  // which also ends a rest that it was in
    tween.from = from;
    tween.to = to;
    tween.duration = settings.duration;
    tween.cycleDelay = settings.cycleDelay;
    tween.style = style;
    // The tween may have run before, so it is wound back to begin at the new start value.
    tween.SetTweenFactor(0);
    tween.PlayForward();
}

template <class Tween, class Value> static void Rest(Tween& tween, Value value) {
    tween.SetEnabled(false);
    tween.SetValue(value);
}

void InteriorViewSlotTweened::Init(SceneObject& root) {
    Base::Init(root);
    StopEffect();
}

void InteriorViewSlotTweened::SetPart(Sprite* sprite, const ItemPart& part, ItemDisplayMode mode,
                                      const SlotEffects::AppearEffect* appearEffect) {
    Base::SetPart(sprite, part, ItemDisplayMode::normal, nullptr);
    // An earlier PlayInTurn would otherwise wake up later and overwrite the tweens of the new
    // part.
    StopAllRoutines();
    // Taken after the base has placed the piece and before a new effect moves it. The slide ends
    // here and RestPosition returns here, so a stale value would put the piece at the place of the
    // part before.
    savedPosition = rectTransform->AnchoredPosition();
    if (mode == ItemDisplayMode::normal) StopEffect();
    else if (mode == ItemDisplayMode::cleanPreview) PlayEffect(InteriorData::cleanMode());
    else if (appearEffect && !appearEffect->effectOrder.empty()) StartRoutine(PlayInTurn(appearEffect));
    else PlayEffect(InteriorData::buildMode());
}

void InteriorViewSlotTweened::PlayEffect(const SlotEffects::Settings& settings) {
    if (settings.useColors) {
        for (TweenColor* tween : color) {
            tween->SetMaterial(Materials::Swap(tween->GetMaterial(), settings.mode));
            // Colour swings back and forth until something rests it, while size and slide run once
            // and stay at their end value.
            PlayBetween(*tween, settings.startColor, settings.endColor, settings, UITweener::Style::PingPong);
        }
    } else {
        RestColor();
    }
    if (settings.useSize) {
        for (TweenScale* tween : scale)
            PlayBetween(*tween, Vector3(1), Vector3(settings.size, 0), settings, UITweener::Style::Once);
    } else {
        RestScale();
    }
    // The slide is an offset to start from: with a saved position of (100, 200) and a slide of (0,
    // 50), the piece moves from (100, 250) to (100, 200).
    if (settings.useSlide) {
        for (TweenPosition* tween : position)
            PlayBetween(*tween, savedPosition + settings.slide, savedPosition, settings, UITweener::Style::Once);
    } else {
        RestPosition();
    }
}

Routine InteriorViewSlotTweened::PlayInTurn(const SlotEffects::AppearEffect* effect) {
    for (const SlotEffects::Settings& settings : effect->effectOrder) {
        PlayEffect(settings);
        // Only the duration is waited for, not the cycle delay. Two effects of 0.5 and 1 seconds
        // bring on the build effect after 1.5 seconds.
        co_await Seconds(settings.duration);
    }
    PlayEffect(InteriorData::buildMode());
}

void InteriorViewSlotTweened::StopEffect() {
    RestColor();
    RestScale();
    RestPosition();
}

void InteriorViewSlotTweened::RestColor() {
    for (TweenColor* tween : color) {
        // PlayEffect changes the material's mode as well as the colour, so both are put back.
        tween->SetMaterial(Materials::Swap(tween->GetMaterial(), defaultMode));
        Rest(*tween, defaultColor);
    }
}

void InteriorViewSlotTweened::RestScale() {
    for (TweenScale* tween : scale) Rest(*tween, Vector3(1));
}

void InteriorViewSlotTweened::RestPosition() {
    for (TweenPosition* tween : position) Rest(*tween, savedPosition);
}
