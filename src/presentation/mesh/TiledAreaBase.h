#pragma once

#include "engine/draw/MeshRenderer.h"

// Draws a set of the map's cells as one mesh, through the MeshRenderer of its object: each cell takes the pattern that
// fits its neighbours, and runs of equal cells become one quad. A cell's y is the world's z.
//
//   "patterns": { "Center": { "sprite": "inside" }, "Border90": { "sprite": "side" },
//                 "Border180": { "sprite": "side", "rotate": 90 }, "Background": { "rect": [0, 0, 1, 1] } }
//
// Sprites can't repeat. What does takes a "rect" of its material's texture; the background has the second material.
class TiledAreaBase : public Component {
    OBJECT(TiledAreaBase, Component)
public:
    // Up to Empty, the sum of the sides that lie outside: +x 1, -y 2, -x 4, +y 8. The sums without a name are strips
    // one cell wide. An inner corner has only a diagonal outside: -x +y, and so on clockwise.
    enum class PatternType {
        Center = 0,
        Border0 = 1,
        Border90 = 2,
        Corner0 = 3,
        Border180 = 4,
        Corner90 = 6,
        Border270 = 8,
        Corner270 = 9,
        Corner180 = 12,
        Empty = 15,
        InvCorner0 = 16,
        InvCorner90 = 17,
        InvCorner180 = 18,
        InvCorner270 = 19,
        Background = 20,
    };
    enum class OptimizationType {
        Tiled,            // a quad for each cell
        OptimizedSimple,  // for each run, stretched
        OptimizedRepeat,  // for each run, and its texture repeats
        OptimizedTiled,   // a border's run is split evenly, by its pattern's Tiling
    };

    struct Pattern {
        Pattern() = default;
        explicit Pattern(Rect uvs);
        // Without its clear edges.
        explicit Pattern(Sprite& sprite);
        // About the up axis; 90 turns +x toward -y.
        Pattern& Rotate(float degrees);
        bool IsSet() const { return UVs.has_value(); }
        void ReadData(const JsonValue& json, DataReader& reader);

        std::optional<std::array<Vector2, 4>> UVs;
        std::array<Vector3, 4> Vertex;
        float Ratio = 1;   // the picture's width by its height
        float Tiling = 1;  // quads for each cell
        Ref<Sprite> Source;
    };

    // One layer of a cell. It covers that many cells, and its own is the last of them.
    struct GridElement {
        void Reset(PatternType type) { *this = {type}; }

        PatternType Pattern = PatternType::Empty;
        int XScale = 1, YScale = 1;
    };
    using Cell = std::span<const GridElement>;

    // A mesh goes with the last one who shows, fades or keeps it.
    struct NamedMesh : Mesh {
        std::string Name;
    };
    using SharedMesh = std::shared_ptr<NamedMesh>;

    OptimizationType OptimizeCenter = OptimizationType::OptimizedSimple;
    OptimizationType OptimizeSides = OptimizationType::OptimizedSimple;
    bool BackgroundAsSubmesh = false;
    bool DoAnimate = false;
    bool EmptyOutsideBorders = true;
    // What an old mesh fades out on. Without one, a child that draws like this object.
    Ref<SceneObject> HighlightPrefab;

    void UpdateGrid(Vector3 center, int width, int depth);
    bool IsInitialized() const { return !grid.empty(); }

    // Of pointers to whatever has a NodeInGridIndex; ascending indexes give the fewest quads.
    template <class Tiles> void Apply(const Tiles& tiles) { BuildNow(IndexesOf(tiles)); }
    // A stage a frame. It stops this component's routines.
    template <class Tiles> void ApplySoft(const Tiles& tiles) { BuildOverFrames(IndexesOf(tiles)); }

    template <class Tile> static int GetNodeIndex(const Tile& tile) { return tile.NodeInGridIndex(); }
    template <class Tile> void ApplyToNode(const Tile& tile, PatternType type, int layer) {
        At(GetNodeIndex(tile), layer).Pattern = type;
    }
    Cell Get(int x, int y) const { return Cell(grid).subspan(size_t((x + y * widthReal) * gridDepth), gridDepth); }
    Cell GetSafe(int x, int y) const;
    void CalculateType(int index);

    const SharedMesh& ShownMesh() const { return shown; }
    void SwitchMeshes(SharedMesh next) { SwitchMeshes(std::move(next), shown); }

protected:
    static constexpr float FadeSpeed = 3;

    void OnWake() override;
    void OnDestroy() override { Show(nullptr); }
    // With each new mesh, before it is shown.
    virtual void MeshCalculated(const SharedMesh&) {}
    virtual void SwitchMeshes(SharedMesh next, SharedMesh previous);

    MeshRenderer& Filter() const { return *filter; }
    void Show(SharedMesh mesh);
    // A new, shown child after HighlightPrefab.
    MeshRenderer& CreateCopy();
    static void SetAlpha(MeshRenderer& renderer, float alpha);
    void StopBuild() { build.Stop(); }

private:
    // In data by the types' names, or their values.
    struct PatternTable : std::array<Pattern, size_t(PatternType::Background) + 1> {
        void ReadData(const JsonValue& json, DataReader& reader);
    };
    struct MeshParts {
        std::vector<Vector3> vertices;
        std::vector<Vector2> uvs;
        std::vector<std::vector<uint32_t>> triangles;  // by layer
    };

    template <class Tiles> static std::vector<int> IndexesOf(const Tiles& tiles) {
        std::vector<int> indexes;
        indexes.reserve(std::size(tiles));
        for (const auto& tile : tiles) indexes.push_back(GetNodeIndex(*tile));
        return indexes;
    }
    GridElement& At(int index, int layer) { return grid[size_t(index * gridDepth + layer)]; }

    void BuildNow(std::vector<int> cells);
    void BuildOverFrames(std::vector<int> cells);
    Routine Build(std::vector<int> cells);
    void TakeList(std::vector<int> cells);
    void FindCuts();
    void Merge(bool alongX);
    bool MayMerge(PatternType type, bool alongX) const;
    void CreateMesh(int index, MeshParts& parts);
    void Prepare(MeshRenderer& renderer) const;
    Routine Fade(SharedMesh previous);

    static const std::array<GridElement, 2> emptyElement, centerElement;

    PatternTable patterns;

    Ref<MeshRenderer> filter, copy;
    int widthReal = 0, depthReal = 0, gridDepth = 1;
    std::vector<GridElement> grid;  // cell after cell, each with its layers
    Vector3 startPosition;
    std::vector<int> currentList;
    std::array<std::vector<bool>, 2> cuts;  // before which rows, and before which columns, runs end
    SharedMesh shown;
    RoutineHandle build, fade;
};
ENUM(TiledAreaBase::PatternType, Center, Border0, Border90, Corner0, Border180, Corner90, Border270, Corner270,
     Corner180, Empty, InvCorner0, InvCorner90, InvCorner180, InvCorner270, Background)
ENUM(TiledAreaBase::OptimizationType, Tiled, OptimizedSimple, OptimizedRepeat, OptimizedTiled)
