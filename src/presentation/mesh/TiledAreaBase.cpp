/*
 * Builds a flat mesh of patterned tiles from a list of cell indexes. UpdateGrid comes first, as it
 * sets the grid that the indexes refer to; then BuildNow runs all stages in one go, or
 * BuildOverFrames spreads them over frames. The stages mark the cells, choose each one's pattern
 * from its neighbours, merge equal cells into larger ones and write the quads, with one triangle
 * list per layer. SwitchMeshes then shows the result and can fade the previous mesh out on a copy
 * of the renderer.
 */
#include "presentation/mesh/TiledAreaBase.h"

#include "core/geometry/ExSprites.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "presentation/behaviours/MonoBase.h"

namespace {

// The form in which a pattern is authored. A sprite wins over a rect; with neither, the default
// pattern is used.
struct AuthoredPattern {
    RECORD(AuthoredPattern)
    Ref<Sprite> sprite;
    std::optional<Rect> rect;
    float rotate = 0, Tiling = 1;
};
FIELDS(AuthoredPattern, sprite, rect, rotate, Tiling)

}

FIELDS(TiledAreaBase, patterns, OptimizeCenter, OptimizeSides, BackgroundAsSubmesh, DoAnimate, EmptyOutsideBorders,
       HighlightPrefab)

const std::array<TiledAreaBase::GridElement, 2> TiledAreaBase::emptyElement{};
// Stands for everything beyond the grid when EmptyOutsideBorders is off, as if the area went on
// there.
const std::array<TiledAreaBase::GridElement, 2> TiledAreaBase::centerElement{
    {{PatternType::Center}, {PatternType::Center}}};

// Patterns

TiledAreaBase::Pattern::Pattern(Rect uvs)
    : UVs({uvs.Min(), {uvs.Max().x, uvs.y}, {uvs.x, uvs.Max().y}, uvs.Max()}),
      Vertex{{{-0.5f, 0, -0.5f}, {0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}}},
      Ratio(uvs.height > 0 ? uvs.width / uvs.height : 1) {}

// The sprite is kept because Prepare has to announce it to each renderer that shows the mesh.
TiledAreaBase::Pattern::Pattern(Sprite& sprite) : Pattern(ExSprites::UVs(&sprite, true)) { Source = &sprite; }

// Turns the corners about the vertical axis while their uvs stay with them, so the picture turns
// within its cell.
TiledAreaBase::Pattern& TiledAreaBase::Pattern::Rotate(float degrees) {
    for (Vector3& corner : Vertex) corner = FromEuler({0, degrees, 0}) * corner;
    return *this;
}

void TiledAreaBase::Pattern::ReadData(const JsonValue& json, DataReader& reader) {
    AuthoredPattern authored;
    if (!json.IsNull()) ReadInto(authored, json, reader);
    *this = authored.sprite ? Pattern(*authored.sprite) : authored.rect ? Pattern(*authored.rect) : Pattern();
    Rotate(authored.rotate).Tiling = authored.Tiling;
}

void TiledAreaBase::PatternTable::ReadData(const JsonValue& json, DataReader& reader) {
    if (!reader.Expect(json.IsObject(), json, "an object")) return;
    for (const auto& [name, value] : json.AsObject()) {
        // A name that is no PatternType is passed over, and the other members are still read.
        auto type = FromText<PatternType>(name);
        if (reader.Expect(type && size_t(*type) < size(), value, "a member named after a PatternType"))
            (*this)[size_t(*type)].ReadData(value, reader);
    }
}

// The grid

void TiledAreaBase::UpdateGrid(Vector3 center, int width, int depth) {
    // A build in progress holds indexes into the old grid, so it has to end before that is
    // replaced.
    StopBuild();
    gridDepth = BackgroundAsSubmesh ? 2 : 1;
    widthReal = width;
    depthReal = depth;
    grid.assign(size_t(width * depth * gridDepth), {});
    // With a width of 4 around x = 0 this is -2.5. CreateMesh lets column 0 reach from there to
    // -1.5.
    startPosition = center - Vector3(width + 1, 0, depth + 1) * 0.5f;
    currentList.clear();
}

TiledAreaBase::Cell TiledAreaBase::GetSafe(int x, int y) const {
    if (RectInt{0, 0, widthReal, depthReal}.Contains({x, y})) return Get(x, y);
    return EmptyOutsideBorders ? emptyElement : centerElement;
}

// Only asks whether neighbours are empty, not which pattern they have, so the patterns already
// chosen in the same pass don't disturb it.
void TiledAreaBase::CalculateType(int index) {
    const int x = index % widthReal, y = index / widthReal;
    auto isEmpty = [&](int dx, int dy) { return GetSafe(x + dx, y + dy)[0].Pattern == PatternType::Empty; };
    // Adds 1 for an open side at x + 1, 2 at y - 1, 4 at x - 1 and 8 at y + 1. The sum is cast to
    // PatternType, so the enum's values must match: open at x + 1 and y - 1 gives 3. The rim of
    // the grid counts as open whatever GetSafe would say.
    const int outside = (x + 1 == widthReal || isEmpty(1, 0)) * 1 + (y == 0 || isEmpty(0, -1)) * 2 +
                        (x == 0 || isEmpty(-1, 0)) * 4 + (y + 1 == depthReal || isEmpty(0, 1)) * 8;
    // The diagonals matter only when all four sides are filled, and the first empty one decides.
    At(index, 0).Pattern = outside           ? PatternType(outside)
                           : isEmpty(-1, -1) ? PatternType::InvCorner270
                           : isEmpty(1, -1)  ? PatternType::InvCorner180
                           : isEmpty(1, 1)   ? PatternType::InvCorner90
                           : isEmpty(-1, 1)  ? PatternType::InvCorner0
                                             : PatternType::Center;
}

// Building

void TiledAreaBase::BuildNow(std::vector<int> cells) {
    StopBuild();
    // Steps through the stages by hand, so the waits between them cost no frames.
    for (Routine stages = Build(std::move(cells)); stages.Step();) {
    }
}

void TiledAreaBase::BuildOverFrames(std::vector<int> cells) {
    StopAllRoutines();
    StartRoutine(build, Build(std::move(cells)));
}

Routine TiledAreaBase::Build(std::vector<int> cells) {
    co_await NextFrame();
    TakeList(std::move(cells));

    co_await NextFrame();
    // All cells are marked before any is classified; otherwise a neighbour later in the list would
    // still count as empty.
    for (int index : currentList) {
        At(index, 0).Pattern = PatternType::Center;
        if (gridDepth > 1) At(index, 1).Pattern = PatternType::Background;
    }

    co_await NextFrame();
    for (int index : currentList) CalculateType(index);
    // Has to see the patterns before Merge empties the swallowed cells, as each of those would
    // look like a change.
    FindCuts();

    if (OptimizeCenter != OptimizationType::Tiled || OptimizeSides != OptimizationType::Tiled || gridDepth > 1)
        for (bool alongX : {true, false}) {
            // Along x goes first, while each element is one cell deep, since that pass adds up
            // widths without comparing depths.
            co_await NextFrame();
            Merge(alongX);
        }

    co_await NextFrame();
    MeshParts parts;
    // Room for one quad per cell and layer; sides cut into more tiles than cells can make the
    // lists grow further.
    parts.vertices.reserve(currentList.size() * gridDepth * 4);
    parts.uvs.reserve(parts.vertices.capacity());
    parts.triangles.resize(gridDepth);
    for (auto& list : parts.triangles) list.reserve(currentList.size() * 6);

    co_await NextFrame();
    for (int index : currentList | std::views::reverse) CreateMesh(index, parts);

    co_await NextFrame();
    auto mesh = std::make_shared<NamedMesh>();
    mesh->SetPositions(parts.vertices);
    mesh->SetUvs(parts.uvs);
    for (size_t layer = 0; layer < parts.triangles.size(); ++layer) mesh->SetTriangles(parts.triangles[layer], layer);
    MeshCalculated(mesh);
    SwitchMeshes(std::move(mesh));
}

void TiledAreaBase::TakeList(std::vector<int> cells) {
    // The old cells are reset while their list is still known. Later stages set only patterns,
    // while Merge adds to the scales it finds.
    for (int index : currentList)
        for (int layer = 0; layer < gridDepth; ++layer) At(index, layer).Reset(PatternType::Empty);
    currentList = std::move(cells);
    // In a grid of 4 by 2 the indexes 0 to 7 stay.
    std::erase_if(currentList, [this](int index) { return index < 0 || index >= widthReal * depthReal; });
}

// Centres may merge both ways and sides only along their own length. The background always merges,
// while corners and empty cells never do.
bool TiledAreaBase::MayMerge(PatternType type, bool alongX) const {
    switch (type) {
    case PatternType::Center: return OptimizeCenter != OptimizationType::Tiled;
    case PatternType::Border90:
    case PatternType::Border270: return alongX && OptimizeSides != OptimizationType::Tiled;
    case PatternType::Border0:
    case PatternType::Border180: return !alongX && OptimizeSides != OptimizationType::Tiled;
    default: return type == PatternType::Background;
    }
}

// A run that went past the end of another would share only a part of its edge, and the screen's rounding would leave a
// dotted line of ground between the two. So all end where one does.
void TiledAreaBase::FindCuts() {
    // Indexed by alongX: the first holds the lines between rows, the second those between columns.
    // A change between columns 2 and 3 in a single row sets cuts[1][3], and so stops the runs of
    // every row there.
    cuts = {std::vector<bool>(size_t(depthReal) + 1), std::vector<bool>(size_t(widthReal) + 1)};
    for (int index : currentList) {
        const int x = index % widthReal, y = index / widthReal;
        auto differs = [&](int dx, int dy) { return GetSafe(x + dx, y + dy)[0].Pattern != At(index, 0).Pattern; };
        if (differs(-1, 0)) cuts[1][size_t(x)] = true;
        if (differs(1, 0)) cuts[1][size_t(x) + 1] = true;
        if (differs(0, -1)) cuts[0][size_t(y)] = true;
        if (differs(0, 1)) cuts[0][size_t(y) + 1] = true;
    }
}

// Each element swallows the one before it.
void TiledAreaBase::Merge(bool alongX) {
    // In ascending order a run gathers in its last cell: of three single cells the second grows to
    // 2, the third to 3, and the first two end up empty. Another order gives shorter runs that
    // still cover the same cells.
    for (int index : currentList) {
        const int position = alongX ? index % widthReal : index / widthReal;
        if (position == 0) continue;
        const bool isCut = cuts[alongX][size_t(position)];
        for (int layer = gridDepth; layer-- > 0;) {
            GridElement &element = At(index, layer), &before = At(index - (alongX ? 1 : widthReal), layer);
            if (before.Pattern != element.Pattern || !MayMerge(element.Pattern, alongX)) continue;
            // The background changes nowhere inside.
            if (isCut && element.Pattern != PatternType::Background) continue;
            // Along y only equal widths join, so that the result stays a rectangle: two runs of 3
            // cells become 3 by 2, while 3 and 2 stay apart.
            if (alongX) element.XScale += before.XScale;
            else if (before.XScale == element.XScale) element.YScale += before.YScale;
            else continue;
            before.Pattern = PatternType::Empty;
        }
    }
}

void TiledAreaBase::CreateMesh(int index, MeshParts& parts) {
    for (int layer = gridDepth; layer-- > 0;) {
        const GridElement& element = At(index, layer);
        const PatternType type = element.Pattern;
        const Pattern& pattern = patterns[size_t(type)];
        if (!pattern.IsSet()) continue;

        const Vector2 cells(element.XScale, element.YScale);
        // Also serves as an index below: 0 picks x and 1 picks y.
        const bool runsAlongY = type == PatternType::Border0 || type == PatternType::Border180;
        Vector2 uvScale(1);
        Vector2Int tiles(1);
        if (runsAlongY || type == PatternType::Border90 || type == PatternType::Border270) {
            const float length = cells[runsAlongY];
            // Cuts the side into whole quads, at least one: a Tiling of 0.5 over 6 cells gives 3
            // quads, each 2 cells long.
            if (OptimizeSides == OptimizationType::OptimizedTiled)
                tiles[runsAlongY] = std::max(1, RoundTo(pattern.Tiling * length));
            // Keeps one quad and repeats the picture along it: 6 cells at a Ratio of 2 give 3
            // repeats.
            if (OptimizeSides == OptimizationType::OptimizedRepeat) uvScale.x = float(RoundTo(length / pattern.Ratio));
        } else if (type == PatternType::Background ||
                   (type == PatternType::Center && OptimizeCenter == OptimizationType::OptimizedRepeat)) {
            // One picture for each cell: an element of 3 by 2 multiplies its uvs by 3 and 2.
            uvScale = cells;
        }

        const Vector3 tileSize(cells.x / float(tiles.x), 0, cells.y / float(tiles.y));
        // A merged element lies in its last cell and reaches back from there: in column 4 with a
        // width of 3 it covers columns 2 to 4. The loops below step back from this last tile.
        const Vector3 anchor =
            startPosition + Vector3(index % widthReal + 1, 0, index / widthReal + 1) - tileSize / 2.f;
        for (int column = tiles.x; column-- > 0;)
            for (int row = tiles.y; row-- > 0;) {
                const auto first = uint32_t(parts.vertices.size());
                for (int corner : {3, 2, 1, 0}) {
                    parts.vertices.push_back(anchor + (pattern.Vertex[corner] - Vector3(column, 0, row)) * tileSize);
                    parts.uvs.push_back((*pattern.UVs)[corner] * uvScale);
                }
                // The corners were pushed from 3 down to 0, so these are corners 3, 1, 2 and 1, 0,
                // 2, which meet along the diagonal from 1 to 2.
                for (uint32_t corner : {0, 2, 1, 2, 3, 1}) parts.triangles[layer].push_back(first + corner);
            }
    }
}

// Showing

void TiledAreaBase::OnWake() {
    filter = &GetObject().GetOrAddComponent<MeshRenderer>();
    Prepare(*filter);
    // An authored template is used as it is; otherwise one is made that draws like this object's
    // own renderer.
    if (HighlightPrefab) return;
    HighlightPrefab = &SceneObject::Create("Copy", &GetObject());
    // It serves only as a template, and CreateCopy switches on what it makes from it.
    HighlightPrefab->SetActive(false);
    HighlightPrefab->SetLayer(GetObject().GetLayer());
    HighlightPrefab->AddComponent<MeshRenderer>().DrawLike(*filter);
    HighlightPrefab->AddComponent<MonoBase>();
}

void TiledAreaBase::Prepare(MeshRenderer& renderer) const {
    for (const Pattern& pattern : patterns)
        if (pattern.Source) renderer.UseSprite(*pattern.Source);
    // The background is in the last triangle list and has to lie beneath the others.
    renderer.SetLastListFirst(true);
}

MeshRenderer& TiledAreaBase::CreateCopy() {
    SceneObject& object = Instantiate(*HighlightPrefab, &GetObject());
    object.SetLocalPosition({});
    object.SetActive(true);
    MeshRenderer& renderer = object.GetOrAddComponent<MeshRenderer>();
    Prepare(renderer);
    return renderer;
}

void TiledAreaBase::Show(SharedMesh mesh) {
    shown = std::move(mesh);
    // Before OnWake there is no renderer yet, and the mesh is only kept in shown. Null empties the
    // renderer.
    if (filter) filter->EditMesh() = shown ? *shown : Mesh();
}

void TiledAreaBase::SetAlpha(MeshRenderer& renderer, float alpha) { renderer.SetColor(Color::White.WithAlpha(alpha)); }

void TiledAreaBase::SwitchMeshes(SharedMesh next, SharedMesh previous) {
    Show(std::move(next));
    // Without DoAnimate or a previous mesh the change is immediate.
    if (DoAnimate && previous) StartRoutine(fade, Fade(std::move(previous)));
}

Routine TiledAreaBase::Fade(SharedMesh previous) {
    if (!copy) copy = &CreateCopy();
    // Lets go of this routine's share of the old mesh as soon as its contents are in the copy.
    copy->EditMesh() = *std::exchange(previous, nullptr);
    copy->GetObject().SetActive(true);
    // The two alphas add up to 1: at t = 0.25 the new mesh has 0.25 and the old one 0.75.
    for (float t = 0; t < 1; t += FadeSpeed * Clock::Delta()) {
        SetAlpha(*filter, t);
        SetAlpha(*copy, 1 - t);
        co_await NextFrame();
    }
    // The loop ends without having set an alpha of 1, so the full value is set here.
    SetAlpha(*filter, 1);
    copy->GetObject().SetActive(false);
    // The copy itself stays for the next fade, without its geometry.
    copy->EditMesh() = {};
}
