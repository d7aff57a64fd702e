#pragma once

#include "camera/bubbles/Bubble.h"
#include "core/SpriteMode.h"

namespace Engine {
class Image;
class Sprite;
class SpriteRenderer;
}

// A bubble with a picture, which stays upright while the bubble tilts.
class BubbleIcon : public Bubble {
    OBJECT(BubbleIcon, Bubble)
public:
    // Both show the bubble too.
    void Set(Sprite* sprite, SpriteMode mode = SpriteMode::Normal);
    BubbleIcon* Init(Sprite* sprite, SpriteMode mode = SpriteMode::Normal);
    Sprite* GetSprite() const;

    // Reads as more than -360, and at most 0.
    float Rotation() const override { return -GetObject().LocalEuler().z; }
    void SetRotation(float degrees) override;

protected:
    Ref<SpriteRenderer> icon;
    Ref<Image> iconGui;

private:
    Component* Picture() const;
};
