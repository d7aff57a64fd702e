#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/FillCut.h"
#include "engine/ui/Graphic.h"

namespace Engine {

// A sprite in its frame; in every mode it can be filled in part. Without a sprite it is a plain rectangle of its
// colour, unless that is white: such a one waits for its picture, and shows nothing.
class Image : public Graphic {
    OBJECT(Image, Graphic)
public:
    Sprite* GetSprite() const;
    void SetSprite(Sprite* value);
    // Whether a simple one leaves out the clear edges of its sprite. It looks the same, and is cheaper to draw.
    void SetTight(bool value) { Change(tight, value); }
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float value) { Change(fillAmount, Clamp01(value)); }

    std::optional<LayoutSize> ContentSize(Axis axis) const override;

protected:
    void Build(Geometry& geometry) override;
    Texture* GetTexture() const override;
    // What shows in place of a sprite, with the uv of Sprite::White.
    virtual void BuildShape(Geometry& geometry) const;

private:
    Rect Place() const;

    Ref<Sprite> sprite;
    SpriteDrawMode mode = SpriteDrawMode::Simple;
    bool keepAspect = true;
    float patchScale = 1;  // of the margins and tiles
    FillDirection fillDirection = FillDirection::Right;
    float fillAmount = 1;

    bool tight = false;
};

}
