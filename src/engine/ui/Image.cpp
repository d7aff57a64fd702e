#include "engine/ui/Image.h"

#include "engine/object/Fields.h"
#include "engine/ui/Layout.h"

namespace Engine {

FIELDS(Image, sprite, mode, keepAspect, patchScale, fillDirection, fillAmount)

Sprite* Image::GetSprite() const { return sprite; }

void Image::SetSprite(Sprite* value) {
    if (Change(sprite, Ref<Sprite>(value))) Layout::Mark(GetObject());
}

std::optional<LayoutSize> Image::ContentSize(Axis axis) const {
    if (!sprite || mode != SpriteDrawMode::Simple) return {};
    return LayoutSize{.preferred = sprite->PixelSize()[axis]};
}

Rect Image::Place() const {
    const Rect& rect = GetFrame().GetRect();
    if (!sprite || mode != SpriteDrawMode::Simple || !keepAspect) return rect;
    Vector2 room = rect.Size() / sprite->PixelSize();
    Vector2 half = sprite->PixelSize() * std::min(room.x, room.y) / 2.f;
    return Rect::Between(rect.Center() - half, rect.Center() + half);
}

void Image::Build(Geometry& geometry) {
    Rect place = Place();
    if (!(place.width > 0 && place.height > 0) || Tint().a <= 0) return;
    if (!sprite) BuildShape(geometry);
    else if (mode == SpriteDrawMode::Simple && !tight) sprite->AddSimple(geometry, place, Tint());
    else sprite->Add(geometry, place, Tint(), mode, patchScale);
    CutToFill(geometry, place, fillDirection, fillAmount);
}

void Image::BuildShape(Geometry& geometry) const {
    if (GetColor().WithAlpha(1) != Color::White) Sprite::White().AddSimple(geometry, Place(), GetColor());
}

// A sprite that is gone leaves nothing behind.
Texture* Image::GetTexture() const {
    if (sprite.Id()) return sprite ? sprite->GetTexture() : nullptr;
    return Sprite::White().GetTexture();
}

}
