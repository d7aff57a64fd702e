/*
 * Checks how filled grid cells become a mesh of textured quads: which pattern a cell gets from its
 * neighbours, how runs of like cells merge under the two optimization settings, and how a new mesh
 * replaces the old one. The tests draw a shape as text, turn it into tiles with Drawn or Block,
 * and hand these to a component from Make through Apply or ApplySoft. Quads then reads the mesh
 * back as rectangles, with the patterns in layer 0 and the background in layer 1. Tile indices are
 * counted with Width, so they fit only a grid that is as wide.
 */
#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Sprite.h"
#include "presentation/mesh/TiledAreaBase.h"
#include "support/GameTest.h"

#include <random>

using testing::ElementsAre;

// On a grid of 8 by 6 whose cell (x, y) covers the world from x, y to x + 1, y + 1.
class TiledArea : public GameTest {
protected:
    using Type = TiledAreaBase::PatternType;
    using Mode = TiledAreaBase::OptimizationType;
    using Rows = std::vector<std::string>;
    static constexpr int Width = 8, Depth = 6;

    struct Tile {
        int NodeInGridIndex() const { return index; }
        int index;
    };
    using Tiles = std::vector<std::optional<Tile>>;

    // Both arguments may be empty or end in a comma, so the text built here relies on a parser
    // that accepts loose commas.
    TiledAreaBase& Make(std::string_view patterns, std::string_view members = "") {
        auto& tiled =
            Build<TiledAreaBase>(Format(R"({ "tiledAreaBase": { "patterns": { {0} }, {1} } })", patterns, members));
        tiled.UpdateGrid({Width / 2.f + 0.5f, 0, Depth / 2.f + 0.5f}, Width, Depth);
        return tiled;
    }
    static std::string EveryPattern() {
        std::string patterns;
        for (int type = 0; type <= int(Type::Background); ++type)
            if (Type(type) != Type::Empty) patterns += Format(R"("{0}": { "rect": [0, 0, 1, 1] }, )", type);
        return patterns;
    }
    // As seen from above: the last row is y = 0.
    static Tiles Drawn(const Rows& rows) {
        // Rows may be shorter than the grid or empty, which leaves the rest of the row unfilled.
        // The cell (6, 4) gets the index 6 + 4 * 8 = 38.
        Tiles tiles;
        for (int y = 0; const std::string& row : rows | std::views::reverse) {
            for (int x = 0; x < std::ssize(row); ++x)
                if (row[x] == '#') tiles.push_back(Tile{x + y * Width});
            ++y;
        }
        return tiles;
    }
    static Tiles Block(int width, int depth) { return Drawn(Rows(depth, std::string(width, '#'))); }

    static std::vector<Rect> Quads(const TiledAreaBase& tiled, size_t layer = 0) {
        std::vector<Rect> quads;
        const Mesh& mesh = tiled.GetComponent<MeshRenderer>()->GetMesh();
        // Six indices make a quad, and the first of them is taken as the start of its four
        // consecutive vertices. A mesh laid out otherwise would give wrong boxes here.
        for (size_t i = 0; i < mesh.Triangles(layer).size(); i += 6) {
            Bounds box = BoundsOf(std::span(mesh.Vertices()).subspan(mesh.Triangles(layer)[i], 4));
            // Rounded to hundredths, so that the tests can compare rectangles exactly.
            auto rounded = [](Vector3 v) { return glm::round(Vector2(v.x, v.z) * 100.f) / 100.f; };
            quads.push_back(Rect::Between(rounded(box.Min()), rounded(box.Max())));
        }
        return quads;
    }
};

// The numbers 0 to 15 add up the open sides: 1 right, 2 below, 4 left, 8 above. The left end of a
// single row is open on all but the right, so 2 + 4 + 8 = 14. With four neighbours the diagonals
// decide: 16 lacks the upper left, 17 the upper right, 18 the upper left and lower right, 19 the
// lower left and upper right. In the last shape the cells 32 and 39 lie at opposite ends of one
// row and must not count as neighbours, though their indices differ by 7 like those of diagonal
// cells.
TEST_F(TiledArea, ACellIsToldByItsSidesAndThenItsDiagonals) {
    auto& tiled = Make("", R"("OptimizeCenter": "Tiled", "OptimizeSides": "Tiled")");
    struct {
        Rows shape;
        std::vector<int> types;  // by ascending index
    } cases[] = {
        {{"#"}, {15}},
        {{"#####"}, {14, 10, 10, 10, 11}},
        {{"###", "###", "###"}, {6, 2, 3, 4, 0, 1, 12, 8, 9}},
        {{"##..", "##..", "####", "####"}, {6, 2, 2, 3, 4, 17, 8, 9, 4, 1, 12, 9}},
        {{".##", "###", "###"}, {6, 2, 3, 12, 16, 1, 12, 9}},
        {{".##", "###", "##."}, {6, 3, 12, 18, 3, 12, 9}},
        {{"##.", "###", ".##"}, {6, 3, 6, 19, 9, 12, 9}},
        {{"......##", "#.....##", "", "", "", ""}, {15, 6, 3, 12, 9}},
    };
    for (const auto& [shape, expected] : cases) {
        Tiles tiles = Drawn(shape);
        tiled.Apply(tiles);
        std::vector<int> types;
        for (const auto& tile : tiles)
            types.push_back(int(tiled.Get(tile->index % Width, tile->index / Width)[0].Pattern));
        EXPECT_EQ(types, expected) << testing::PrintToString(shape);
    }
}

// The 32 rounds go twice through the 16 pairs of modes. The first takes the tiles by ascending
// index, the later ones shuffled, and the fixed seed makes a failing round repeatable.
TEST_F(TiledArea, InAnyOrderAndModeEachLayerCoversEachCellOnce) {
    auto& tiled = Make(EveryPattern(), R"("BackgroundAsSubmesh": true)");
    Tiles tiles = Drawn({"####....", "####..##", "########", "###.####", "########", "#######."});
    std::mt19937 dice(1);
    for (int round = 0; round < 32; ++round, std::ranges::shuffle(tiles, dice)) {
        tiled.OptimizeCenter = Mode(round % 4);
        tiled.OptimizeSides = Mode(round / 4 % 4);
        tiled.Apply(tiles);
        for (size_t layer : {0, 1})
            for (int index = 0; index < Width * Depth; ++index) {
                // Asks at the middle of the cell, where an edge shared by two quads can't count
                // twice.
                auto covers = [&](Rect quad) { return quad.Contains({index % Width + 0.5f, index / Width + 0.5f}); };
                ASSERT_EQ(std::ranges::count_if(Quads(tiled, layer), covers),
                          std::ranges::count(tiles, index, [](const auto& tile) { return tile->index; }))
                    << "round " << round << ", layer " << layer << ", cell " << index;
            }
    }
}

// Else a dotted line of ground shines through between the two.
TEST_F(TiledArea, NeighboursShareWholeEdges) {
    auto& tiled = Make(EveryPattern());
    tiled.Apply(Drawn({"####....", "####....", "####....", "########", "########", "########"}));
    const std::vector<Rect> quads = Quads(tiled);
    for (const Rect& quad : quads)
        for (const Rect& other : quads)
            for (Vector2 corner : {other.Min(), other.Max()}) {
                // Distances of the corner from the quad's low and high sides. A corner at (4, 1)
                // on a quad from (0, 0) to (4, 3) gives low (4, 1) and high (0, 2): the x product
                // is 0 and the y product 2, so it lies in the middle of a side and fails. Where
                // both products are 0 the corners coincide, which is fine.
                const Vector2 low = corner - quad.Min(), high = quad.Max() - corner;
                const bool isWithin = std::min({low.x, low.y, high.x, high.y}) >= 0;
                const bool isOnSide = (low.x * high.x == 0) != (low.y * high.y == 0);
                EXPECT_FALSE(isWithin && isOnSide) << corner.x << ", " << corner.y;
            }
}

// The inside of the 8 by 6 block is 6 by 4 cells. Simple stretches the rect once over the run,
// while Repeat multiplies it: 6 * 1 by 4 * 0.5 gives (6, 2) for the centre. On sides the tiling of
// 0.5 counts along the run, so 6 cells repeat 3 times, and OptimizedTiled cuts them into 3 quads
// of 2 cells.
TEST_F(TiledArea, TheModeDecidesHowARunIsCutAndTextured) {
    struct {
        const char* type;
        Mode mode;
        size_t quads;
        Rect first;
        Vector2 farthestUv;
    } cases[] = {
        {"Center", Mode::Tiled, 24, {6, 4, 1, 1}, {1, 0.5f}},
        {"Center", Mode::OptimizedSimple, 1, {1, 1, 6, 4}, {1, 0.5f}},
        {"Center", Mode::OptimizedRepeat, 1, {1, 1, 6, 4}, {6, 2}},
        {"Center", Mode::OptimizedTiled, 1, {1, 1, 6, 4}, {1, 0.5f}},
        {"Border90", Mode::Tiled, 6, {6, 0, 1, 1}, {1, 0.5f}},
        {"Border90", Mode::OptimizedSimple, 1, {1, 0, 6, 1}, {1, 0.5f}},
        {"Border270", Mode::OptimizedRepeat, 1, {1, 5, 6, 1}, {3, 0.5f}},
        {"Border0", Mode::OptimizedRepeat, 1, {7, 1, 1, 4}, {2, 0.5f}},
        {"Border90", Mode::OptimizedTiled, 3, {1, 0, 2, 1}, {1, 0.5f}},
        {"Border180", Mode::OptimizedTiled, 2, {0, 1, 1, 2}, {1, 0.5f}},
        {"Background", Mode::Tiled, 1, {0, 0, 8, 6}, {8, 3}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(Format("{0}, {1}", c.type, c.mode));
        const std::string_view type = c.type;
        // With a single pattern authored, the other cells leave no quads, so the first quad and
        // the first vertex belong to the type in question.
        auto& tiled =
            Make(Format(R"("{0}": { "rect": [0, 0, 1, 0.5], "Tiling": 0.5 })", type), R"("BackgroundAsSubmesh": true)");
        tiled.OptimizeCenter = type == "Center" ? c.mode : Mode::Tiled;
        tiled.OptimizeSides = type == "Center" ? Mode::Tiled : c.mode;
        tiled.Apply(Block(Width, Depth));
        std::vector<Rect> quads = Quads(tiled, type == "Background");
        ASSERT_EQ(quads.size(), c.quads);
        EXPECT_EQ(quads[0], c.first);
        EXPECT_EQ(tiled.ShownMesh()->Vertices()[0].uv, c.farthestUv);
    }
}

TEST_F(TiledArea, TheBackgroundLiesUnderThePatternsWithItsOwnTexture) {
    auto& tiled = Make(R"("Center": { "sprite": "locked_centre" }, "Background": { "rect": [0, 0, 1, 1] })",
                       R"("BackgroundAsSubmesh": true)");
    Owned<Material> ground = Engine::Make<Material>();
    Owned<Texture> texture = Engine::Make<Texture>();
    ground->texture = texture;
    auto& renderer = *tiled.GetComponent<MeshRenderer>();
    renderer.SetListMaterial(1, ground);
    tiled.Apply(Block(3, 3));

    Batch batch;
    renderer.Draw(batch, Build<Camera>(R"({ "parts": ["Camera"] })"));
    ASSERT_EQ(batch.Calls().size(), 2u);
    // The background is drawn first, so the patterns cover it. Its call carries no texture, as the
    // one set on the material is to be used, while the patterns' call brings the sprite's.
    EXPECT_EQ(batch.Calls()[0].material, ground.Get());
    EXPECT_FALSE(batch.Calls()[0].texture);
    EXPECT_TRUE(batch.Calls()[1].texture);
}

TEST_F(TiledArea, ASoftApplyTakesFramesAndThenTheOldMeshFadesOut) {
    auto& tiled = Make(EveryPattern(), R"("DoAnimate": true)");
    tiled.Apply(Block(2, 2));
    std::weak_ptr<Mesh> old = tiled.ShownMesh();
    tiled.ApplySoft(Block(8, 6));
    Frames(3);
    tiled.ApplySoft(Block(3, 3));
    Frames(6);
    // The second soft apply replaces the unfinished first, and until a build is done the 2 by 2
    // mesh stays on show.
    EXPECT_EQ(Quads(tiled).size(), 4u);

    ASSERT_TRUE(RunUntil([&] { return Quads(tiled).size() == 9; }, 0.2));
    Frames(5);
    auto shown = tiled.GetObject().GetComponentsBelow<MeshRenderer>();
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_NEAR(shown[0]->GetColor().a, 0.3, 0.06);
    // The two alphas add up to 1 during the fade. The outgoing mesh has 16 vertices, four for each
    // quad of the 2 by 2 block, so the abandoned 8 by 6 build was not shown in between.
    EXPECT_FLOAT_EQ(shown[1]->GetColor().a, 1 - shown[0]->GetColor().a);
    EXPECT_EQ(shown[1]->GetMesh().Vertices().size(), 16u);

    RunFor(0.4);
    EXPECT_THAT(tiled.GetObject().GetComponentsBelow<MeshRenderer>(), ElementsAre(shown[0]));
    EXPECT_EQ(shown[0]->GetColor().a, 1);
    EXPECT_TRUE(old.expired());
}

TEST_F(TiledArea, ASmallerGridForgetsTheListAndTheBuildOfTheLarger) {
    auto& tiled = Make(EveryPattern());
    tiled.ApplySoft(Block(8, 6));
    Frames(3);
    tiled.UpdateGrid({}, 2, 2);
    Frames(12);
    EXPECT_FALSE(tiled.ShownMesh());
    tiled.Apply(Block(8, 6));
    // The block is still indexed with a width of 8. Of its 48 indices only 0 to 3 exist in a grid
    // of 2 by 2, and the rest must be ignored.
    EXPECT_EQ(Quads(tiled).size(), 4u);
}
