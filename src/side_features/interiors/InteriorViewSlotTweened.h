#pragma once

#include "side_features/interiors/InteriorViewSlot.h"

class TweenColor;
class TweenPosition;
class TweenScale;
class UITweener;

// A piece that flashes, grows or slides while a change is looked at.
class InteriorViewSlotTweened : public InteriorViewSlot {
    OBJECT(InteriorViewSlotTweened, InteriorViewSlot)
public:
    void Init(SceneObject& root) override;
    void SetPart(Sprite* sprite, const ItemPart& part, ItemDisplayMode mode,
                 const SlotEffects::AppearEffect* appearEffect) override;

private:
    void PlayEffect(const SlotEffects::Settings& settings);
    // One after the other; then it goes on like any new piece.
    Routine PlayInTurn(const SlotEffects::AppearEffect* effect);
    void StopEffect();
    void RestColor();
    void RestScale();
    void RestPosition();

    Color defaultColor;
    SpriteMode defaultMode = SpriteMode::Normal;
    std::vector<Ref<TweenPosition>> position;
    std::vector<Ref<TweenScale>> scale;
    std::vector<Ref<TweenColor>> color;

    Vector2 savedPosition;  // of the part that it shows
};
