/*
 * Turns positions in a pooled list into places and sizes, and a stretch of scrolling distance back
 * into positions. Division by the column count gives the line and the remainder the column.
 */
#include "ui/scrolling/ScrollCells.h"

#include "engine/ui/Frame.h"

// The directions may be negative, so abs makes the result a size.
Vector2 ScrollCells::ContentSize(int positions) const {
    return glm::abs(main * float(LineCount(positions)) + cross * float(columns)) * cell;
}

ScrollCells::Range ScrollCells::Between(float from, float to, int positions) const {
    // Without positions the clamp below would have -1 as its upper bound.
    if (positions == 0) return {};
    auto lineAt = [&](float distance) { return Clamp(FloorTo(distance / LineLength()), 0, LineCount(positions) - 1); };
    return {lineAt(from) * columns, std::min((lineAt(to) + 1) * columns, positions) - 1};
}

void ScrollCells::AnchorContent(Frame& content) const {
    const Axis axis = MainAxis();
    Anchors anchors = content.GetAnchors();
    Vector2 pivot = content.Pivot();
    anchors.min[axis] = anchors.max[axis] = pivot[axis] = StartCorner()[axis];
    content.SetAnchors(anchors);
    content.SetPivot(pivot);
}

void ScrollCells::Place(Frame& view, int position) const {
    const Vector2 corner = main * float(position / columns) + cross * float(position % columns);
    view.SetAnchors(Anchors::At(StartCorner()));
    view.SetSize(cell);
    // With main (0, -1), cross (1, 0) and a centred pivot, position 0 lies at (0.5, -0.5) cells
    // from the upper left corner.
    view.SetAnchoredPosition((corner + view.Pivot() - StartCorner()) * cell);
}
