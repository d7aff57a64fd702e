/*
 * Digs through mines as a player would, by choosing among the uses that the tools allow, and
 * checks what has to hold after each of them. Random play covers the way down, the resting places
 * of ores and the drawing masks, while drawn ground with hidden ores fixes the order of events and
 * what gathering brings. The last tests save and reload: a restart must give back the same state,
 * and a damaged record must still give a mine that can be dug.
 */
#include "engine/system/Random.h"
#include "game_economy/MineTest.h"
#include "state/items/ItemData.h"
#include "tourists/clickers/ItemObject.h"

namespace {

class MineDigging : public MineTest {
protected:
    // One possible move. It holds the tile itself and no coordinates, because a tile's row within
    // the mine changes as the mine goes deeper.
    struct Use {
        ToolLogic* tool;
        EntityMine::SharedTile tile;
    };

    // What a player sees and could do.
    static std::vector<Use> Uses(const EntityMine& mine) {
        std::vector<Use> uses;
        // Rows from FloorLevel down are left out. Each fitting pair of tool and tile is an entry
        // of its own, so a random pick favours tools that fit in many places.
        for (int row = 0; row < mine.Settings().FloorLevel; ++row)
            for (const auto& tile : mine.Tiles[row])
                for (Tool* tool : mine.Settings().Tools)
                    if (ToolLogic& logic = tool->Logic();
                        tile->IsVisible && logic.CanBePlaced(tile.get()) && logic.IsUseable(*tile))
                        uses.push_back({&logic, tile});
        return uses;
    }

    // The name must be among the mine's ore types, since the search result is used unchecked. Call
    // it after Ground, which takes all ores out of the tiles.
    static void HideOre(EntityMine& mine, int x, int y, std::string_view name) {
        mine.Get(x, y)->Ore =
            *std::ranges::find(mine.Settings().OreTypes, name, [](const OreType* kind) { return kind->Name; });
    }
    // Goes through the tool and not straight to Hit, so the result tells whether the pickaxe was
    // accepted at this place.
    static bool Dig(EntityMine& mine, int x, int y) { return ToolOf(mine, "pickaxe").Logic().Use(mine, x, y); }
};

// The bits that a view draws by are kept up piece by piece. Those of an open tile's edges are never asked for, and
// what lay above the top row still counts.
void ExpectTrueMasks(const EntityMine& mine) {
    for (size_t row = 1; row < mine.Tiles.size(); ++row) {
        for (const auto& tile : mine.Tiles[row]) {
            // The masks are worked out anew on a copy, which leaves the kept ones untouched for
            // the comparison.
            EntityMine::Tile fresh = *tile;
            fresh.UpdateTileMask();
            fresh.UpdateShadowMask();
            ASSERT_EQ(tile->ShadowMask, fresh.ShadowMask) << tile->ToString();
            ASSERT_TRUE(tile->Transparent() || tile->Mask == fresh.Mask) << tile->ToString();
        }
    }
}

TEST_F(MineDigging, NobodyIsEverShutIn) {
    EntityMine& mine = StartWithMine();
    for (int start = mine.Depth(); mine.Depth() < start + 500;) {
        // By turns all tools and, since the others may be too dear, only the pickaxe.
        std::vector<Use> uses = Uses(mine);
        // Whole division makes stretches of 50 lines: 0 to 49 gained give 0 and all tools, 50 to
        // 99 give 1 and the pickaxe alone.
        if ((mine.Depth() - start) / 50 % 2)
            std::erase_if(uses, [](const Use& use) { return use.tool->Settings->Name != "pickaxe"; });
        ASSERT_FALSE(uses.empty()) << testing::PrintToString(Drawn(mine));
        const Use& use = uses[Random::Range(0, int(uses.size()))];
        // Whatever Uses lists has to succeed, so this also checks that the questions asked there
        // agree with the use itself.
        ASSERT_TRUE(use.tool->Use(*use.tile));

        ASSERT_FALSE(mine.GotHole());
        for (const auto& ore : mine.Ores) ASSERT_TRUE(mine.Get(ore->X, ore->YLocal())->Transparent());
        ExpectTrueMasks(mine);
        // A failed ASSERT in ExpectTrueMasks leaves only that function, so the loop has to end
        // here by itself.
        if (HasFatalFailure()) return;
        // About one time in three an ore is taken up; the others stay and pile up. The result is
        // ignored, as the store may be full.
        if (Random::Range(0, 3) == 0 && !mine.Ores.empty()) mine.GatherOre(mine.Ores.back());
    }

    // Two walls at once are rare.
    for (int i = 0; i < 2000; ++i) {
        mine.Regenerate();
        Vector2Int lowest;
        // A start counts only if the player sees it and can destroy it; a way down that begins
        // behind bedrock would not help him.
        auto leadsDown = [&](const EntityMine::SharedTile& tile) {
            return tile->IsVisible && tile->IsDestructable() && mine.FindWayDown(tile->X, 0, lowest);
        };
        ASSERT_TRUE(std::ranges::any_of(mine.Tiles[0], leadsDown)) << testing::PrintToString(Drawn(mine));
    }
}

// Global, since the handlers are template arguments and cannot capture anything.
std::vector<std::string> told;
// The global number of the mine's top row when the test begins. Taking it off turns the depths in
// the events into rows of the drawing.
int firstLine = 0;
void Tell(std::string what) { told.push_back(std::move(what)); }

TEST_F(MineDigging, AHitTellsWhatHappensInItsOrder) {
    EntityMine& mine = StartWithMine();
    EntityMine& other = Create<EntityMine>("mine", {8, 0, 8});
    firstLine = mine.Local2Global(0);
    // Must stay silent: a stroke in one mine may not reach the listeners of another.
    other.OnToolUsed.Add<[] { Tell("another mine"); }>();
    mine.OnToolUsed.Add<[](ToolLogic& tool, const EntityMine::SharedTile&, const EntityMine::TileList&) {
        Tell(tool.Settings->Name);
    }>();
    mine.OnOreMined.Add<[](const EntityMine::SharedTile&, const EntityMine::SharedOre& ore) {
        Tell("mined " + ore->Ore->Name);
    }>();
    mine.OnTileVisibilityChanged.Add<[] { Tell("seen"); }>();
    mine.OnTilesModified.Add<[] { Tell("modified"); }>();
    mine.OnOreMoved.Add<[](const EntityMine::SharedOre& ore, int from) {
        Tell(Format("{0} fell from {1} to {2}", ore->Ore->Name, from - firstLine, ore->Y - firstLine));
    }>();
    mine.OnOreGathered.Add<[](const EntityMine::SharedOre& ore) { Tell("gathered " + ore->Ore->Name); }>();
    mine.OnLineAdded.Add<[](const EntityMine::TileList&, int depth) { Tell(Format("depth {0}", depth)); }>();

    // The first falls to the lowest place, the second onto it.
    Ground(mine, {"eeeeeee", "eeeeeee", "e.eeeee", "e.eeeee", "eeeeeee", "eeeeeee", "eeeeeee", "bbbbbbb", "bbbbbbb"});
    HideOre(mine, 1, 1, "coal");
    HideOre(mine, 1, 0, "gold");
    EXPECT_TRUE(Dig(mine, 1, 1));
    // The tile is open by now. A refused stroke tells nothing, which is why the list below has
    // just two strokes.
    EXPECT_FALSE(Dig(mine, 1, 1));
    EXPECT_TRUE(Dig(mine, 1, 0));
    EXPECT_THAT(told, testing::ElementsAre("pickaxe", "mined coal", "seen", "modified", "coal fell from 1 to 3",
                                           "pickaxe", "mined gold", "seen", "modified", "gold fell from 0 to 2"));

    // Through the floor, with an ore in the line that leaves.
    told.clear();
    HideOre(mine, 5, 0, "silver");
    EXPECT_TRUE(Dig(mine, 5, 0));
    told.clear();
    const int depth = mine.Depth();
    EXPECT_TRUE(Dig(mine, 6, 6));
    // At least one more event has to follow these four. How many there are depends on how far the
    // mine moves on, so the rest is cut off.
    ASSERT_GE(told.size(), 5u);
    told.resize(4);
    EXPECT_THAT(told, testing::ElementsAre("pickaxe", "seen", "modified", "gathered silver"));
    EXPECT_GT(mine.Depth(), depth);
    EXPECT_EQ(Count("silver"), 1);
}

TEST_F(MineDigging, AnOreBringsItsItemsAndRoundedExperienceOrStaysWhileThereIsNoRoom) {
    // Halves go to the even number: 2.5 brings 2 and 3.5 brings 4, together 6. Rounding halves up
    // would give 3 and then 7.
    for (auto [name, experience] : {std::pair("coal", 2.5), {"copper", 3.5}})
        ItemKind(name, "goods", Format(R"("ExpOnUse": {0})", experience));
    EntityMine& mine = StartWithMine();
    Ground(mine, {"eeeeeee", "bbbbbbb", "bbbbbbb", "bbbbbbb", "bbbbbbb", "eeeeeee", "eeeeeee"});
    HideOre(mine, 0, 0, "coal");
    HideOre(mine, 1, 0, "copper");
    HideOre(mine, 2, 0, "gold");
    for (int x : {0, 1, 2}) Dig(mine, x, 0);
    auto named = [&](std::string_view name) {
        return *std::ranges::find(mine.Ores, name, [](const EntityMine::SharedOre& ore) { return ore->Ore->Name; });
    };
    // A pointer of its own, so that the ore can be offered a second time after it has left the
    // mine's list.
    const EntityMine::SharedOre coal = named("coal");
    EXPECT_TRUE(mine.GatherOre(coal));
    EXPECT_FALSE(mine.GatherOre(coal));
    EXPECT_EQ(Count("coal"), 1);
    EXPECT_EQ(Count("experience"), 2);
    EXPECT_TRUE(mine.GatherOre(named("copper")));
    EXPECT_EQ(Count("experience"), 6);

    // What leaves the mine then lies around it.
    Give("wool", 98);
    // One coal, one copper and 98 wool make 100 goods, and the gold finds no room. A refused ore
    // stays in the mine.
    EXPECT_FALSE(mine.GatherOre(named("gold")));
    EXPECT_EQ(mine.Ores.size(), 1u);
    // Breaks through the lowest row, so the top row leaves and takes the gold with it.
    Dig(mine, 3, 6);
    EXPECT_TRUE(mine.Ores.empty());
    EXPECT_EQ(Count("gold"), 0);
    ASSERT_EQ(ItemObject::Items.size(), 1u);
    EXPECT_EQ(ItemObject::Items[0]->GetItem().Id(), ItemId("gold"));
    const Vector3 away = ItemObject::Items[0]->GetObject().Position() - mine.Position();
    EXPECT_TRUE(std::abs(away.x) <= 4 && std::abs(away.z) <= 4 && away.y == 0);
}

// Writes down what a restart has to keep, down to the items in each ore. The mask of an open tile
// counts as 0, because it is not kept up.
std::string StateOf(const EntityMine& mine) {
    std::string state = Format("{0} {1}\n", mine.Depth(), mine.CurrentOreChance());
    for (const auto& tile : mine.Tiles | std::views::join)
        state += Format("{0} {1} {2} {3} {4} {5} {6}\n", tile->ToString(), tile->HP, tile->Expand, tile->IsVisible,
                        tile->Ore ? tile->Ore->Name : "", tile->Transparent() ? 0 : tile->Mask, tile->ShadowMask);
    for (const auto& ore : mine.Ores) {
        state += ore->ToString();
        for (const Item& item : ore->Container) state += Format(" {0}:{1}", item.Id(), item.Count());
    }
    return state;
}

TEST_F(MineDigging, ARestartChangesNothing) {
    EntityMine& mine = StartWithMine();
    while (mine.Depth() < 60) {
        const std::vector<Use> uses = Uses(mine);
        const Use& use = uses[Random::Range(0, int(uses.size()))];
        use.tool->Use(*use.tile);
    }
    // Loops over a copy of the row, since hits may change the mine's own rows. It ends once an ore
    // with a random reward lies there, whose rolled contents must then survive the restart too.
    for (const auto& tile : std::vector(mine.Tiles[3])) {
        // Open tiles and bedrock would not break, so they first become a block that one hit
        // destroys.
        if (!tile->IsBreakable()) tile->Block = mine.Settings().TileTypes[1], tile->HP = 1;
        HideOre(mine, tile->X, tile->YLocal(), "chest");
        mine.Hit(9, {tile});
        if (std::ranges::count(mine.Ores, RewardType::Random, [](const auto& ore) { return ore->Ore->Type; })) break;
    }
    // The top row's bits still tell of the line that left.
    for (const auto& tile : mine.Tiles[0]) tile->UpdateTileMask(), tile->UpdateShadowMask();
    // Taken as text before the restart, after which the mine has to be looked up anew.
    const std::string before = StateOf(mine);
    Restart();
    EXPECT_EQ(StateOf(Mine()), before);
}

TEST_F(MineDigging, ARecordFromOtherSettingsLoadsAsFarAsItCan) {
    EntityMine& mine = StartWithMine();
    const int kind = mine.GetEntityData().id;
    Ground(mine, {"eeeeeee", "eeeeeee"});
    const std::string tiles = mine.Serialize()["t"].ToJson();
    auto load = [&](std::string_view record) {
        LoadEntities(Format(R"({ "e": [{ "eId": 5, "sId": {0}, {1} }] })", kind, record));
        EXPECT_TRUE(Me().Loaded());
    };

    std::string foreign = tiles;
    // Only the first match changes, so just the top left tile gets a block number that the
    // settings lack. It has to load as open.
    foreign.replace(foreign.find("\"b\":1"), 5, "\"b\":77");
    load(Format(
        R"("t": {0}, "c": 1e300, "o": [{ "o": 9 }, { "o": -1 }, 7, { "o": 2, "x": 1e99, "y": -5 }, { "o": 4, "r": [{ "n": 999999 }, 3] }])",
        foreign));
    EXPECT_EQ(Drawn(Mine())[0], ".eeeeee");
    ASSERT_EQ(Mine().Ores.size(), 3u);
    // Three of the five entries above give an ore. Each must lie inside the mine and hold an item
    // that the game knows, whatever its record said.
    for (const auto& ore : Mine().Ores) {
        EXPECT_TRUE(Mine().Get(ore->X, ore->YLocal()));
        EXPECT_TRUE(ore->Container.at(0).Data());
    }

    for (const char* other : {R"("t": [{ "y": 5 }], "o": [{ "o": 2 }])", R"("t": 7)", R"("o": [{}])"}) {
        load(other);
        EXPECT_TRUE(Mine().Ores.empty());
        EXPECT_FALSE(Uses(Mine()).empty());
    }
    // The first tile has numbers far beyond any int; 62 plain ones follow, which makes 63, or 7
    // columns by 9 rows.
    std::string huge = R"({ "b": 1, "y": 1e300, "h": 1e300, "e": -1e300, "v": true })";
    for (int i = 1; i < 63; ++i) huge += R"(, { "b": 1 })";
    load(Format(R"("t": [{0}])", huge));
    EXPECT_TRUE(Dig(Mine(), 0, 0));
    Restart();
    EXPECT_FALSE(Uses(Mine()).empty());
}

}
