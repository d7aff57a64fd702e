/*
 * Lays one piece of fence between two points: Span centres it, turns it to its side, picks the
 * picture for that side and scales the piece to the distance as ArrangeType says.
 */
#include "world/areas/visuals/AreaBorderBase.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"

FIELDS(AreaBorderBase, Renderer, ArrangeType)
FIELDS(AreaBorderBillboard, Variants)
FIELDS(AreaBorderBillboard::Variant, Sprite, SizeMin, SizeMax, Scale, RandomizeSide, PositionRandomOffset)
FIELDS(AreaBorderFence, FenceFront, FenceBack, Gap)

void AreaBorderFence::Span(Side side, Vector3 from, Vector3 to) {
    GetObject().SetPosition((from + to) * 0.5f);
    GetObject().SetEuler({0, 90 * int(side), 0});
    Sprite* sprite = side == Side::South || side == Side::West ? FenceFront : FenceBack;
    if (!Renderer || !sprite) return;
    Renderer->SetSprite(sprite);

    // A span of 3 with a sprite 2 wide gives 1.5. A span of 1 gives 0.5, which Fit applies and
    // Upscale raises to 1.
    const float factor = glm::distance(from, to) / sprite->Size().x;
    switch (ArrangeType) {
    case Arrange::NotChanged: break;
    case Arrange::Stretch: return GetObject().SetLocalScale({factor, 1, 1});
    case Arrange::Fit: return GetObject().SetLocalScale(Vector3(factor));
    case Arrange::Upscale: return GetObject().SetLocalScale(Vector3(std::max(factor, 1.f)));
    }
}
