#pragma once

#include "engine/ui/LayoutGroup.h"

namespace Engine {

// Children one after the other. Each gets what it prefers; what is missing is taken down to their minimums, and what
// is left goes to the flexible ones.
class LineLayout : public LayoutGroup {
    OBJECT(LineLayout, LayoutGroup)
public:
    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

protected:
    explicit LineLayout(Axis along) : along(along) {}

private:
    void ArrangeAlong();
    void ArrangeAcross(Axis axis);

    float spacing = 0;
    bool fill = false;  // across the line, children take all the room
    Axis along;
};

// From left to right.
class Row : public LineLayout {
    OBJECT(Row, LineLayout)
public:
    Row() : LineLayout(AxisX) {}
};

// From the top down.
class Column : public LineLayout {
    OBJECT(Column, LineLayout)
public:
    Column() : LineLayout(AxisY) {}
};

}
