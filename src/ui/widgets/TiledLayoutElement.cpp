/*
 * Replaces the minimum width of a flexible element by a whole number of tiles; otherwise the plain
 * minimum holds.
 */
#include "ui/widgets/TiledLayoutElement.h"

#include "engine/object/Fields.h"

FIELDS(TiledLayoutElement, parent, tileSize, totalSiblingSize)

float TiledLayoutElement::Min(Axis axis) const {
    if (axis != AxisX || Flexible(axis) <= 0 || !parent || tileSize <= 0) return LayoutElement::Min(axis);
    if (parent->Size().x > 0) lastKnownSize = parent->Size().x;
    // A parent of 200 with siblings of 30 leaves 170, so tiles of 30 make it 180.
    return std::ceil((lastKnownSize - totalSiblingSize) / tileSize) * tileSize;
}
