#pragma once

#include "engine/system/Math.h"
#include "world/map/Node.h"

// The nodes of a rectangle inside the grid, without a list of them: x from the highest down, and for each x, y from
// the highest down.
class NodeArea {
public:
    class Iterator {
    public:
        using value_type = Node*;
        using difference_type = ptrdiff_t;

        Iterator() = default;
        Iterator(const NodeArea* area, int step) : area(area), step(step) {}
        Node* operator*() const { return (*area)[step]; }
        Iterator& operator++() { return ++step, *this; }
        Iterator operator++(int) { return {area, step++}; }
        bool operator==(const Iterator&) const = default;

    private:
        const NodeArea* area = nullptr;
        int step = 0;
    };

    NodeArea() = default;
    NodeArea(Node* grid, int gridWidth, RectInt cells) : grid(grid), gridWidth(gridWidth), cells(cells) {}

    RectInt Cells() const { return cells; }
    int Count() const { return cells.width * cells.height; }
    bool IsEmpty() const { return Count() == 0; }
    Node* operator[](int step) const {
        Vector2Int cell = cells.Max() - 1 - Vector2Int(step / cells.height, step % cells.height);
        return grid + cell.x + cell.y * gridWidth;
    }
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, Count()}; }

private:
    Node* grid = nullptr;
    int gridWidth = 0;
    RectInt cells;
};
