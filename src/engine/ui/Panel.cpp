/*
 * Draws a panel's shape from its measures with a RoundedBox, and asks for a rebuild when a style
 * is set.
 */
#include "engine/ui/Panel.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RoundedBox.h"

namespace Engine {

FIELDS(Panel, style, fill, fillBottom, radius, border, borderColor, edge, edgeColor, shadow, shadowDrop, shadowColor)

void Panel::SetStyle(std::string_view name) {
    style.Apply(name);
    MarkForRebuild();
}

void Panel::SetFill(Color top, std::optional<Color> bottom) {
    Change(fill, top);
    Change(fillBottom, bottom);
}

void Panel::BuildShape(Geometry& geometry) const {
    const Rect& rect = GetFrame().GetRect();
    const Color tint = Tint();
    // Closing the edge shrinks it and lifts the shadow with it: an edge of 8 closed by 0.75 leaves
    // 2.
    const float openEdge = edge * (1 - edgeClosed);
    RoundedBox box(geometry, rect, radius < 1 ? radius * std::min(rect.width, rect.height) : radius,
                   Sprite::White().Uv().Center(), 1 / Canvas::ScaleFactor());
    // Back to front: the body comes last so that it covers the shadow and the edge.
    if (shadow > 0) box.AddShadow(shadow, openEdge + shadowDrop, shadowColor * tint);
    if (openEdge > 0) box.AddLowerEdge(openEdge, edgeColor * tint);
    box.AddBody({fill * tint, fillBottom.value_or(fill) * tint}, border, borderColor * tint);
}

}
