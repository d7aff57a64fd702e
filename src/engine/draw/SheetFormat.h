// What the packer and the game agree on. It includes nothing, since the packer knows nothing else of the game.
#pragma once

namespace Engine::SheetFormat {

// No power of two, as no page of one picture is: a driver that draws in software compiles each shader for either kind,
// just when a window opens.
constexpr int PageSize = 2040;
// Each level halves the one before, for pictures that are seen from far away.
constexpr int Levels = 4;
// A picture lies in a cell on this grid, so that cells stay apart on every level.
constexpr int Grid = 1 << (Levels - 1);
// Around it its edge repeats: one pixel of the last level.
constexpr int Padding = Grid;

constexpr int CellSide(int pictureSide, int padding = Padding) {
    return (pictureSide + 2 * padding + Grid - 1) / Grid * Grid;
}

}
