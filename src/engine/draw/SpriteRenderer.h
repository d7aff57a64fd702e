#pragma once

#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// A picture in its object's x-y plane, the pivot at the origin.
class SpriteRenderer : public Renderer {
    OBJECT(SpriteRenderer, Renderer)
public:
    Sprite* GetSprite() const { return sprite; }
    void SetSprite(Sprite* value) { Change(sprite, Ref<Sprite>(value)); }
    Color GetColor() const { return color; }
    void SetColor(Color value) { Change(color, value); }
    void SetFlipX(bool value) { Change(flipX, value); }
    void SetDrawMode(SpriteDrawMode value) { Change(drawMode, value); }
    // In world units, whatever the mode; the sprite's own until one is set.
    Vector2 Size() const;
    void SetSize(Vector2 value) { Change(size, value); }

    // In its own space, without its colour. Gives their texture; none when there is nothing to show.
    Texture* AddTriangles(Geometry& geometry) const;
    void Draw(Batch& batch, const Camera& camera) override;
    std::optional<Bounds> WorldBounds() const override;

private:
    Rect LocalRect() const;

    Ref<Sprite> sprite;
    Color color;
    bool flipX = false;
    SpriteDrawMode drawMode = SpriteDrawMode::Simple;
    Vector2 size{-1};
};

}
