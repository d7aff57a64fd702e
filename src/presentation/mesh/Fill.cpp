/*
 * Adds up to eight quads around the image's own rectangle, four along its sides and four at its
 * corners, until the border and a margin are covered. Covered works out that area, and Modify cuts
 * it along the lines of the own rectangle. As the area depends on where the image stands, OnFrame
 * asks for a new mesh once it has moved far enough.
 */
#include "presentation/mesh/Fill.h"

#include "core/geometry/ExSprites.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

FIELDS(Fill, Border, OwnerImage, Borders)

void Fill::OnWake() {
    Base::OnWake();
    currentPos = GetObject().Position();
}

void Fill::OnFrame() {
    const Vector3 moved = glm::abs(GetObject().Position() - currentPos);
    // Measured from the place where the mesh was last built, so that small steps add up.
    if (moved.x >= Borders || moved.y >= Borders) MarkForRebuild();
}

std::optional<Rect> Fill::Covered() {
    constexpr float marginPerUnit = 75;
    // The canvas's frame is remembered in Border, so the search isn't repeated once it has
    // succeeded.
    if (auto* canvas = Border ? nullptr : GetObject().GetComponentAbove<Canvas>())
        Border = &Frame::Of(canvas->GetObject());
    if (!Border) return {};
    // With Borders at 100 the margin is 7500 on each side. It has to hide any move that is too
    // small for a rebuild.
    const Vector2 place(Border->GetObject().ToLocal(GetObject().Position())), margin(marginPerUnit * Borders);
    return Rect::Between(Border->GetRect().Min() - place - margin, Border->GetRect().Max() - place + margin);
}

void Fill::Modify(Geometry& geometry) {
    const std::optional<Rect> covered = OwnerImage ? Covered() : std::nullopt;
    if (!covered) return;
    currentPos = GetObject().Position();

    // The middles of the outermost texels: at their edges the sheet's neighbours would be mixed in.
    const Sprite* sprite = OwnerImage->GetSprite();
    const Rect picture = ExSprites::UVs(sprite ? sprite : &Sprite::White(), Vector2(0.5f));
    const Vector2 uv0 = picture.Min(), uv1 = picture.Max();
    const Vector2 own0 = GetFrame().GetRect().Min(), own1 = GetFrame().GetRect().Max();
    const Vector2 out0 = covered->Min(), out1 = covered->Max();
    // A side that already reaches the area's edge gets no strip, and a corner needs both of its
    // sides open.
    const bool left = out0.x < own0.x, right = own1.x < out1.x, bottom = out0.y < own0.y, top = own1.y < out1.y;

    // The left strip has the same u at both ends, so a single column of the picture is drawn out
    // sideways; the other strips work likewise.
    if (left) AddRect(geometry, {out0.x, own0.y}, {own0.x, own1.y}, uv0, {uv0.x, uv1.y});
    if (right) AddRect(geometry, {own1.x, own0.y}, {out1.x, own1.y}, {uv1.x, uv0.y}, uv1);
    if (bottom) AddRect(geometry, {own0.x, out0.y}, {own1.x, own0.y}, uv0, {uv1.x, uv0.y});
    if (top) AddRect(geometry, {own0.x, own1.y}, {own1.x, out1.y}, {uv0.x, uv1.y}, uv1);
    // A corner has one uv for all four points, and so shows a single texel's colour.
    if (left && bottom) AddRect(geometry, out0, own0, uv0);
    if (right && top) AddRect(geometry, own1, out1, uv1);
    if (left && top) AddRect(geometry, {out0.x, own1.y}, {own0.x, out1.y}, {uv0.x, uv1.y});
    if (right && bottom) AddRect(geometry, {own1.x, out0.y}, {out1.x, own0.y}, {uv1.x, uv0.y});
}

void Fill::AddRect(Geometry& geometry, Vector2 min, Vector2 max, Vector2 uvMin, Vector2 uvMax) const {
    const Color32 color = OwnerImage->GetColor();
    geometry.AddQuad({{min.x, min.y, 0.f}, uvMin, color}, {{max.x, min.y, 0.f}, {uvMax.x, uvMin.y}, color},
                     {{max.x, max.y, 0.f}, uvMax, color}, {{min.x, max.y, 0.f}, {uvMin.x, uvMax.y}, color});
}

void Fill::AddRect(Geometry& geometry, Vector2 min, Vector2 max, Vector2 uv) const {
    AddRect(geometry, min, max, uv, uv);
}
