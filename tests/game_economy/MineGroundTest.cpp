/*
 * Checks how a mine's ground comes about and how tools read it. Fixed seeds pin generation to
 * exact blocks and ores, and a run over many seeds checks that early digging pays. Hand-drawn
 * ground then shows where a blocked shaft is opened and which tiles a tool strikes from a given
 * place. Faulty settings have to be reported and still leave a mine behind.
 */
#include "engine/system/Random.h"
#include "game_economy/MineTest.h"

namespace {

using MineGround = MineTest;

// The expected lines were worked out apart from the game, from the same random numbers.
TEST_F(MineGround, BlocksVeinsOresAndChanceComeOutAsWorkedOut) {
    // Has to be in place before the mine is created. The names begin with different letters,
    // because blocks and ores are compared by their first letter alone.
    EntityKind("mine", R"({ "behaviour": { "is": "EntityMine", "settings": { "GridHeight": 3, "FloorLevel": 3,
        "TileTypes": [
            { "Name": "hole", "Transparent": true, "HP": 0, "OreChanceMultiplier": 0, "ExpandReduction": [9, 9] },
            { "Name": "earth", "Weight": 6 },
            { "Name": "vein", "Weight": 2, "HP": 3, "OreChanceMultiplier": 2, "Expand": [1, 3], "ExpandReduction": [1, 3] },
            { "Name": "bedrock", "Weight": 2, "HP": -1, "OreChanceMultiplier": 0, "Expand": [1, 2], "ExpandReduction": [1, 1] } ],
        "OreTypes": [ { "Name": "Coal", "Weight": 3, "DataID": "items/coal" }, { "Name": "Gold", "DataID": "items/gold" } ]
        } } })");
    EntityMine& mine = StartWithMine();
    struct Case {
        uint32_t seed;
        Lines blocks, ores;
        float chance;
    };
    const Case cases[] = {
        {9, {"bv.....", "vvvvvbb", "evvvbbb"}, {"-------", "C------", "-C-----"}, 0.862f},
        {16, {"vvvvevv", "vvvvvvv", "vvvvvvv"}, {"G---C--", "----C--", "-------"}, 0.05f},
        {37, {"vvveebb", "e......", "e......"}, {"-------", "-----G-", "-------"}, 0.1971f},
        {39, {"eeebvvv", "vvvbvvv", "vvvveve"}, {"-------", "-----C-", "------C"}, 0.05f},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.seed);
        // Seeding comes directly before generation, so that nothing else draws from the sequence.
        // The results hang on the order of the draws too: swapping two of them changes these lines
        // even if all odds stay the same.
        Random::Seed(expected.seed);
        mine.Regenerate();
        EXPECT_EQ(Drawn(mine), expected.blocks);
        Lines ores;
        for (const auto& row : mine.Tiles) {
            ores.emplace_back();
            for (const auto& tile : row) ores.back() += tile->Ore ? tile->Ore->Name[0] : '-';
        }
        EXPECT_EQ(ores, expected.ores);
        // The expected chances are written with four decimals at most, which sets the tolerance.
        EXPECT_NEAR(mine.CurrentOreChance(), expected.chance, 1e-4);
    }
}

TEST_F(MineGround, TheFirstPickaxesMostlyBringWhatTheStoryAsksFor) {
    EntityMine& mine = StartWithMine();
    constexpr int pickaxes = 20;  // the level's and the story's
    int enough = 0;
    for (uint32_t seed = 1; seed <= 200; ++seed) {
        Random::Seed(seed);
        mine.Regenerate();
        // He goes for what he sees, and else straight down.
        int coal = 0;
        for (int strokes = 0; strokes < pickaxes; ++strokes) {
            EntityMine::SharedTile best;
            // Scans from the top left. The first breakable tile in sight is kept until one with an
            // ore turns up, and that one is not replaced any more.
            for (const auto& row : mine.Tiles)
                for (const auto& tile : row)
                    if (tile->IsVisible && tile->IsBreakable() && (!best || (tile->Ore && !best->Ore))) best = tile;
            ASSERT_TRUE(best);
            // Hits without a tool and with a damage of 1, so a harder block uses up several of the
            // strokes.
            mine.Hit(1, {best});
            // Empties the mine's list without gathering, so room in the store plays no part.
            for (const auto& ore : std::exchange(mine.Ores, {})) coal += ore->Ore->Name == "coal";
        }
        enough += coal >= 2;
    }
    // At least 161 of the 200 seeds, a little over 80 percent, must bring two coal or more.
    EXPECT_GT(enough, 160);
}

TEST_F(MineGround, AShaftWithoutAWayDownIsOpenedByOneBlockWhereItIsDeepest) {
    EntityMine& mine = StartWithMine();
    // The last value is the block that should turn to earth, and {-1, -1} means that nothing may
    // change. In the second case the left pit ends in row 2 and the other in row 1, so the block
    // under the left one goes.
    const std::tuple<std::string, Lines, Vector2Int> cases[] = {
        {"a wall, from the right", {"eeeeeee", "eeeeeee", "bbbbbbb", "eeeeeee"}, {6, 2}},
        {"the deepest pit", {"eeeebbb", "ebbebbb", "ebbbbbb", "bbbbbbb"}, {0, 3}},
        {"steps with no more than a corner between them", {"ee.....", "bb.bbbb", "bbb....", "bbb...."}, {2, 2}},
        {"around a rock",
         {"ebbbbbb", "eebbbbb", "bebbbbb", "bebbbbb", "bebbbbb", "bebbbbb", "bebbbbb", "bebbbbb", "bebbbbb"},
         {-1, -1}},
        {"nowhere to begin", {"bbbbbbb", "eeeeeee"}, {-1, -1}},
    };
    for (const auto& [name, lines, opened] : cases) {
        SCOPED_TRACE(name);
        Ground(mine, lines);
        // Drawn from the mine and not taken from the lines, because Ground adds rows of bedrock
        // below them.
        Lines expected = Drawn(mine);
        if (opened.x >= 0) expected[opened.y][opened.x] = 'e';
        mine.CheckPassable();
        EXPECT_EQ(Drawn(mine), expected);
    }
}

TEST_F(MineGround, EachToolHitsItsTilesAndOnlyWhereItMay) {
    EntityMine& mine = StartWithMine();
    Ground(mine, {"eeeeeee", "besc.ee", "e.e.e.e", ".e....e"});
    mine.Get(4, 3)->HP = 3;  // that of the stone which this hole replaced
    struct Case {
        std::string_view tool;
        PlacementType placement;
        int damage;
        Vector2Int place;
        bool isAllowed;
        // Compared in order. Tiles are named even where the tool is not allowed, so GetTargets
        // does not stand in for CanBePlaced.
        std::vector<Vector2Int> targets;
    };
    using enum PlacementType;
    // Dynamite at {4, 1} goes right and then left. Earth does not stop it, but leftwards each
    // point of damage reaches one block further: 1 ends at the clay, 2 at the stone, 3 at the
    // earth behind, and the bedrock is spared. Under AtEmptySpace the tool's own tile is left out,
    // under Anywhere it comes first. Beyond the edge there is nothing: a bomb in the corner has
    // four targets.
    const Case cases[] = {
        {"pickaxe", AtBlocks, 1, {1, 1}, true, {{1, 1}}},
        {"pickaxe", AtBlocks, 1, {4, 1}, false, {{4, 1}}},
        {"pickaxe", Anywhere, 1, {0, 1}, false, {{0, 1}}},
        {"dynamite", AtEmptySpace, 1, {4, 1}, true, {{5, 1}, {6, 1}, {3, 1}}},
        {"dynamite", AtEmptySpace, 2, {4, 1}, true, {{5, 1}, {6, 1}, {3, 1}, {2, 1}}},
        {"dynamite", Anywhere, 3, {4, 1}, true, {{4, 1}, {5, 1}, {6, 1}, {3, 1}, {2, 1}, {1, 1}}},
        {"dynamite", AtEmptySpace, 1, {3, 3}, true, {{4, 3}, {5, 3}, {6, 3}, {2, 3}, {1, 3}, {0, 3}}},
        {"bomb", AtEmptySpace, 1, {5, 2}, true, {{4, 1}, {5, 1}, {6, 1}, {4, 2}, {6, 2}, {4, 3}, {5, 3}, {6, 3}}},
        {"bomb", Anywhere, 1, {0, 0}, true, {{0, 0}, {1, 0}, {0, 1}, {1, 1}}},
        {"pickaxe", Anywhere, 1, {7, 1}, false, {}},
    };
    for (const Case& use : cases) {
        SCOPED_TRACE(Format("{0} at {1}, {2}", use.tool, use.place.x, use.place.y));
        Tool& tool = ToolOf(mine, use.tool);
        // This changes the mine's own tool, which later cases use again, so each case sets both
        // values.
        tool.Placement = use.placement;
        tool.Damage = use.damage;
        EXPECT_EQ(tool.Logic().CanBePlaced(mine, use.place.x, use.place.y), use.isAllowed);
        std::vector<Vector2Int> targets;
        for (const auto& tile : tool.Logic().GetTargets(mine, use.place.x, use.place.y))
            targets.emplace_back(tile->X, tile->YLocal());
        EXPECT_EQ(targets, use.targets);
    }
}

TEST_F(MineGround, WrongSettingsAreErrorsAndStillMakeAMine) {
    EntityKind("mine", R"({ "behaviour": { "is": "EntityMine", "settings": { "FloorLevel": 9, "GridWidth": 0,
        "TileTypes": [ { "Name": "void", "Transparent": true, "Expand": [1, 1] } ],
        "Tools": [ { "Name": "spoon", "logic": "EntityMine" }, { "Name": "pickaxe", "logic": "ToolLogicSingle" } ] } } })");
    EntityKind("pit", R"({ "behaviour": "EntityMine" })");
    EntityMine& mine = StartWithMine();
    // Created only for its error: this kind has no settings at all.
    Create("pit");
    // The spoon is dropped, as its logic names something that is no tool logic, while the pickaxe
    // stays. A width of 0 still gives rows of one tile.
    EXPECT_EQ(mine.Settings().Tools.size(), 1u);
    EXPECT_EQ(mine.Tiles.back().size(), 1u);
    const std::string errors = testing::PrintToString(TakeErrors());
    for (const char* part :
         {"FloorLevel", "GridWidth", "TileTypes", "void would spread for ever", "spoon", "kind needs"})
        EXPECT_THAT(errors, testing::HasSubstr(part));
}

}
