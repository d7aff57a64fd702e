/*
 * Converts a sprite's texel rectangle to texture coordinates after moving both corners inwards by
 * the inset.
 */
#include "core/geometry/ExSprites.h"

#include "engine/draw/Sprite.h"

Rect ExSprites::UVs(const Sprite* sprite, Vector2 inset) {
    const Texture* texture = sprite ? sprite->GetTexture() : nullptr;
    if (!texture) return {};
    return texture->UvOf(Rect::Between(sprite->TextureRect().Min() + inset, sprite->TextureRect().Max() - inset));
}

// Without a sprite the other overload answers, with an empty rectangle.
Rect ExSprites::UVs(const Sprite* sprite, bool trim) { return sprite && trim ? sprite->TrimmedUv() : UVs(sprite); }
