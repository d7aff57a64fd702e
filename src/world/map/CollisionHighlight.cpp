/*
 * Draws a fixed square mesh of cells, which each step of a drag moves to the object and gives new
 * pictures and target colours. Vertices, colours and uvs share one order, cell by cell with four
 * corners each, so the loops that fill them must agree. A single routine carries currentColors
 * toward targetColors, and at its end leaves the renderer on or off as last asked.
 */
#include "world/map/CollisionHighlight.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "world/map/Map.h"

FIELDS(CollisionHighlight, pieces, normalColor, collisionColor, lerpColorSpeed)

namespace {

// A cell's corners go by column first, then by row.
using Pattern = std::array<Vector2, 4>;
const Pattern PlainCell{{{0.5, 1}, {1, 1}, {0.5, 0.5}, {1, 0.5}}};
const Pattern OnlyCell{{{0, 0.5}, {0.5, 0.5}, {0, 0}, {0.5, 0}}};
// These four use the same quarter of the picture, turned so that its point (0, 1) lands on the
// footprint's outer corner.
const Pattern FirstRowFirstColumn{{{0, 1}, {0.5, 1}, {0, 0.5}, {0.5, 0.5}}};
const Pattern FirstRowLastColumn{{{0, 0.5}, {0, 1}, {0.5, 0.5}, {0.5, 1}}};
const Pattern LastRowFirstColumn{{{0.5, 1}, {0.5, 0.5}, {0, 1}, {0, 0.5}}};
const Pattern LastRowLastColumn{{{0.5, 0.5}, {0, 0.5}, {0.5, 1}, {0, 1}}};

const Pattern& PatternOf(int row, int column, int rows, int columns) {
    if (rows * columns == 1) return OnlyCell;
    bool lastRow = row == rows - 1, lastColumn = column == columns - 1;
    // In a single row a cell is first and last at once, so the order of the tests decides: of 1 by
    // 3 cells, column 0 gets FirstRowFirstColumn, column 2 LastRowLastColumn and column 1
    // PlainCell.
    if (row == 0 && column == 0) return FirstRowFirstColumn;
    if (lastRow && lastColumn) return LastRowLastColumn;
    if (row == 0 && lastColumn) return FirstRowLastColumn;
    if (lastRow && column == 0) return LastRowFirstColumn;
    return PlainCell;
}

}

void CollisionHighlight::OnWake() {
    renderer = &GetObject().GetOrAddComponent<MeshRenderer>();
    renderer->SetEnabled(false);
    // SetCell reads the sprite's Uv, so there has to be one.
    if (!pieces) pieces = &Sprite::White();
    renderer->UseSprite(*pieces);
    Map::OnGridInitialized.Add<&CollisionHighlight::RebuildHighlightMesh>(this);
    Map::OnDragCellProgress.Add<&CollisionHighlight::OnDragCellProgress>(this);
    Map::OnDragFinalize.Add<&CollisionHighlight::HideCollisions>(this);
}

void CollisionHighlight::RebuildHighlightMesh() {
    Geometry geometry;
    for (int row = 0; row < MaxSize; ++row)
        for (int column = 0; column < MaxSize; ++column) {
            auto first = uint32_t(geometry.vertices.size());
            for (float x : {0.5f, -0.5f})
                for (float z : {0.5f, -0.5f})
                    geometry.vertices.push_back({Vector3(x, 0, z) - Vector3(row, 0, column), {}, Color::Clear});
            for (uint32_t corner : {0, 2, 1, 2, 3, 1}) geometry.indices.push_back(first + corner);
        }
    renderer->EditMesh().Set(geometry);
    // The new mesh is clear too, so the next fade starts from what is really shown.
    currentColors.fill(Color::Clear);
    targetColors.fill(Color::Clear);
}

void CollisionHighlight::ShowCollisions(IMapObject& object, const NodeArea& nodes) {
    // Puts the first cell after the margin on the footprint's outermost cell: with a Max().x of 7
    // the object goes to 8.5, and row 2, two units back, is centred on 6.5.
    Vector3 corner = Map::GetBoundingBox(&object).Max() + (DepthBonusZone - 0.5f);
    GetObject().SetPosition({corner.x, GetObject().Position().y, corner.z});

    Vector3 size = object.GetSize(true);
    int rows = TruncateTo(size.x), columns = TruncateTo(size.z);
    // The index below needs the full rectangle: in 2 by 3 cells, cell (1, 2) is node 1 * 3 + 2 =
    // 5, the last of six.
    if (nodes.Count() != rows * columns) return HideCollisions();

    RectInt footprint{DepthBonusZone, DepthBonusZone, rows, columns};
    for (int row = 0; row < MaxSize; ++row)
        for (int column = 0; column < MaxSize; ++column) {
            if (!footprint.Contains({row, column})) {
                // Keeps the normal hue at alpha 0, so a normal cell that leaves the footprint
                // fades in opacity alone.
                SetCell(row, column, normalColor.WithAlpha(0), PlainCell);
                continue;
            }
            Vector2Int cell = Vector2Int(row, column) - footprint.Min();
            bool available = Map::NodeIsAvailable(object, *nodes[cell.x * columns + cell.y]);
            SetCell(row, column, available ? normalColor : collisionColor, PatternOf(cell.x, cell.y, rows, columns));
        }
    renderer->EditMesh().SetUvs(uvs);
    StartFade(true);
}

void CollisionHighlight::SetCell(int row, int column, Color color, const Pattern& pattern) {
    Rect picture = pieces->Uv();
    // Row 2, column 3 is cell 23, whose vertices start at 92.
    size_t vertex = size_t(row * MaxSize + column) * pattern.size();
    for (Vector2 corner : pattern) {
        targetColors[vertex] = color;
        uvs[vertex++] = picture.Min() + corner * picture.Size();
    }
}

void CollisionHighlight::HideCollisions() {
    targetColors.fill(Color::Clear);
    StartFade(false);
}

void CollisionHighlight::StartFade(bool visible) {
    isVisible = visible;
    // A running fade reads the targets and isVisible afresh, so it takes up the new goal without a
    // restart.
    if (!fade) StartRoutine(fade, LerpColors());
}

Routine CollisionHighlight::LerpColors() {
    renderer->SetEnabled(true);
    do co_await NextFrame();
    while (StepColors());
    renderer->SetEnabled(isVisible);
}

// False once all have arrived.
bool CollisionHighlight::StepColors() {
    if (currentColors == targetColors) return false;
    // A share of what remains, not of the whole way: at 0.02 seconds and speed 2 each step covers
    // 4 percent of the rest, so the fade slows toward its end.
    float share = Clock::Delta() * lerpColorSpeed;
    for (size_t i = 0; i < currentColors.size(); ++i) currentColors[i] = Lerp(currentColors[i], targetColors[i], share);
    renderer->EditMesh().SetColors(currentColors);
    return true;
}
