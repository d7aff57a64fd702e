#pragma once

#include "engine/ui/Anchors.h"

namespace Engine {
class Frame;
}

// The geometry of a pooled list: equal cells, in lines that follow each other along the main direction and hold their
// columns along the cross direction. Both directions are unit vectors along an axis.
struct ScrollCells {
    // Positions, both ends included.
    struct Range {
        int first = 0, last = -1;

        bool Contains(int position) const { return position >= first && position <= last; }
        bool operator==(const Range&) const = default;
    };

    Vector2 main{0, 1}, cross{1, 0};
    Vector2 cell{1};
    int columns = 1;

    Axis MainAxis() const { return main.x != 0 ? AxisX : AxisY; }
    float LineLength() const { return cell[MainAxis()]; }
    int LineCount(int positions) const { return (positions + columns - 1) / columns; }
    // How far from the start of the content the line of that position begins.
    float LineStart(int position) const { return float(position / columns) * LineLength(); }
    Vector2 ContentSize(int positions) const;
    // Those whose lines touch that stretch of the content.
    Range Between(float from, float to, int positions) const;

    // Ties the content to the viewport at the end where the lines begin, so that it grows away from there.
    void AnchorContent(Frame& content) const;
    void Place(Frame& view, int position) const;

private:
    // Where the first cell lies, as a fraction of the content.
    Vector2 StartCorner() const { return (1.f - main - cross) / 2.f; }
};
