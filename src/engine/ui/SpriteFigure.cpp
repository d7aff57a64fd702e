/*
 * Draws a group of sprite renderers as one graphic. Enabling collects them and turns off their own
 * drawing, and disabling gives it back. Every late frame asks for a rebuild, in which the visible
 * ones are sorted, placed in the frame and tinted.
 */
#include "engine/ui/SpriteFigure.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(SpriteFigure)

void SpriteFigure::StandInParent(SceneObject& object) {
    Frame& frame = Frame::Of(object);
    frame.SetPivot({0.5f, 0});
    frame.SetOffsets({}, {});
    // The object may already have a figure that is disabled.
    object.GetOrAddComponent<SpriteFigure>().SetEnabled(true);
}

void SpriteFigure::OnEnable() {
    Graphic::OnEnable();
    for (SpriteRenderer* sprite : GetObject().GetComponentsBelow<SpriteRenderer>(true)) {
        sprite->SetDrawnElsewhere(true);
        sprites.push_back(sprite);
    }
    MarkForRebuild();
}

void SpriteFigure::OnDisable() {
    Graphic::OnDisable();
    // A renderer may have been destroyed since it was collected.
    for (SpriteRenderer* sprite : sprites)
        if (sprite) sprite->SetDrawnElsewhere(false);
    sprites.clear();
}

// A figure hardly ever holds still, so it isn't worth asking.
void SpriteFigure::OnLateFrame() {
    if (!sprites.empty() && sprites.front()) SetMaterial(&sprites.front()->SharedMaterial());
    MarkForRebuild();
}

void SpriteFigure::Build(Geometry& geometry) {
    shown.clear();
    for (SpriteRenderer* sprite : sprites)
        if (sprite && sprite->IsActiveAndEnabled() && sprite->GetSprite()) shown.push_back(sprite);
    order.Sort(shown, GetObject().Forward());

    float unit = std::min(GetFrame().Size().x, GetFrame().Size().y);
    // First into the object's space, then scaled and flattened: in a frame of 300 by 200, a point
    // at 0.5 lands at 100.
    Matrix toFrame = glm::scale(Matrix(1), {unit, unit, 0}) * GetObject().WorldToLocal();
    for (Renderer* renderer : shown) {
        auto& sprite = static_cast<SpriteRenderer&>(*renderer);
        size_t first = geometry.vertices.size();
        // One texture serves the whole figure, and the last sprite's wins, so the sprites have to
        // share it.
        texture = sprite.AddTriangles(geometry);
        Matrix placement = toFrame * sprite.GetObject().LocalToWorld();
        Color32 tint = sprite.GetColor() * GetColor();
        // Only the vertices that this sprite has just added; earlier ones are already placed.
        for (Vertex& vertex : std::span(geometry.vertices).subspan(first)) {
            vertex.position = placement * Vector4(vertex.position, 1);
            vertex.color = tint;
        }
    }
}

Texture* SpriteFigure::GetTexture() const { return texture; }

}
