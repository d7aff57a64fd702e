/*
 * Turns a sprite into triangles around its pivot and hands them to the batch with the object's
 * matrix and colour. AddTriangles works in the object's own space, and WorldBounds has to mirror
 * and size its box the same way, or culling would not match what is drawn.
 */
#include "engine/draw/SpriteRenderer.h"

#include "engine/draw/Batch.h"
#include "engine/object/Fields.h"

namespace Engine {

FIELDS(SpriteRenderer, sprite, color, flipX, drawMode, size)

Vector2 SpriteRenderer::Size() const { return size.x >= 0 ? size : sprite ? sprite->Size() : Vector2(); }

Rect SpriteRenderer::LocalRect() const {
    Vector2 extent = Size(), pivot = sprite ? sprite->Pivot() : Vector2();
    return {-pivot.x * extent.x, -pivot.y * extent.y, extent.x, extent.y};
}

Texture* SpriteRenderer::AddTriangles(Geometry& geometry) const {
    Sprite* shown = sprite;
    Texture* texture = shown ? shown->GetTexture() : nullptr;
    if (!texture) return nullptr;

    // The geometry may already hold the vertices of others, which the flip must leave alone.
    size_t first = geometry.vertices.size();
    shown->Add(geometry, LocalRect(), {}, drawMode, 1 / shown->PixelsPerUnit());
    if (flipX)
        for (Vertex& vertex : std::span(geometry.vertices).subspan(first)) vertex.position.x = -vertex.position.x;
    return texture;
}

void SpriteRenderer::Draw(Batch& batch, const Camera&) {
    static Geometry geometry;
    geometry.Clear();
    if (Texture* texture = AddTriangles(geometry))
        batch.Add(geometry, GetObject().LocalToWorld(), texture, &SharedMaterial(), color);
}

std::optional<Bounds> SpriteRenderer::WorldBounds() const {
    // Also while it is out of sight: in the sheet, the scene then lies apart from the windows, whose pages go when they
    // are closed.
    if (sprite) sprite->GetTexture();
    Rect rect = LocalRect();
    Vector2 center = rect.Center();
    // Flipping mirrors around the pivot, so the centre changes sides: a rectangle from -1 to 3
    // becomes one from -3 to 1, and its centre goes from 1 to -1.
    Bounds local{{flipX ? -center.x : center.x, center.y, 0.f}, {rect.width, rect.height, 0.f}};
    return local.Transformed(GetObject().LocalToWorld());
}

}
