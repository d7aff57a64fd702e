#include "engine/ui/Grid.h"

#include "engine/object/Fields.h"

namespace Engine {

FIELDS(Grid, cell, spacing, columns, rows, centerLastLine)

Vector2Int Grid::Count() const {
    int cells = int(Members().size());
    int fitting = FloorTo((Room(AxisX) + spacing.x + 0.01f) / (cell.x + spacing.x));
    int inLine = Clamp(rows > 0 ? rows : columns > 0 ? columns : fitting, 1, std::max(cells, 1));
    int lines = (cells + inLine - 1) / inLine;
    return rows > 0 ? Vector2Int(lines, inLine) : Vector2Int(inLine, lines);
}

float Grid::Length(Axis axis, int cells) const {
    return cells > 0 ? float(cells) * (cell[axis] + spacing[axis]) - spacing[axis] : 0;
}

void Grid::Measure(Axis axis) {
    LayoutGroup::Measure(axis);
    float padding = Padding().Sum()[axis];
    if (axis == AxisX && rows <= 0 && columns <= 0)
        return Report(axis, {padding + Length(axis, 1), padding + Length(axis, int(Members().size()))});
    float length = padding + Length(axis, Count()[axis]);
    Report(axis, {length, length});
}

float Grid::LastLineOffset(Axis axis, Vector2Int count) const {
    const Axis along = rows > 0 ? AxisY : AxisX;
    const int missing = count.x * count.y - int(Members().size());
    return centerLastLine && axis == along ? float(missing) * (cell[axis] + spacing[axis]) * 0.5f : 0;
}

void Grid::Arrange(Axis axis) {
    Vector2Int count = Count();
    float start = StartOffset(axis, Length(axis, count[axis]));
    const int lastLine = rows > 0 ? count.x - 1 : count.y - 1;
    const float lastLineOffset = LastLineOffset(axis, count);
    for (int i = 0; Frame * member : Members()) {
        Vector2Int place = rows > 0 ? Vector2Int(i / count.y, i % count.y) : Vector2Int(i % count.x, i / count.x);
        const float offset = (rows > 0 ? place.x : place.y) == lastLine ? lastLineOffset : 0;
        Place(*member, axis, start + offset + float(place[axis]) * (cell[axis] + spacing[axis]), cell[axis]);
        ++i;
    }
}

}
