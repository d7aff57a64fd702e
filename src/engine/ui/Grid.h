#pragma once

#include "engine/ui/LayoutGroup.h"

namespace Engine {

// Children in cells of one size, row after row. With neither columns nor rows given, a row holds as many as fit.
// With rows given, it fills column after column, for a list that scrolls sideways.
class Grid : public LayoutGroup {
    OBJECT(Grid, LayoutGroup)
public:
    Vector2 Cell() const { return cell; }

    void Measure(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    // How many columns and rows are in use.
    Vector2Int Count() const;
    float Length(Axis axis, int cells) const;
    // How far the cells of an unfinished last line move inward.
    float LastLineOffset(Axis axis, Vector2Int count) const;

    Vector2 cell{100}, spacing;
    int columns = 0, rows = 0;
    bool centerLastLine = false;
};

}
