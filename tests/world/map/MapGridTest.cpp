/*
 * Checks the map's grid arithmetic, what its cells hold and how free places are found. The grid
 * has 50 by 50 cells of one unit around the origin, so a cell's centre lies at its index minus
 * 24.5. Most expectations are exact lists, because the order in which cells and objects are
 * returned is part of what is tested.
 */
#include "MapTest.h"

using Cells = std::vector<Vector2Int>;
using MapGridTest = MapTest;

static Cells PositionsOf(const auto& nodes) {
    Cells cells;
    for (Node* node : nodes) cells.push_back(node->Position());
    return cells;
}

TEST_F(MapGridTest, BordersBelongToTheEvenCellAndNothingLiesOutside) {
    Map& map = StartMap();
    // A point on a border is rounded to the even cell: 0 + 24.5 goes to 24 and 1 + 24.5 goes to
    // 26. Height plays no part.
    EXPECT_EQ(map.World2Map({0, 0, 0}), Vector2Int(24, 24));
    EXPECT_EQ(map.World2Map({1, 0, 1}), Vector2Int(26, 26));
    EXPECT_EQ(map.World2Map({0.5f, 7, -0.5f}), Vector2Int(25, 24));
    EXPECT_EQ(map.NodeAt(0)->WorldPosition(), Vector3(-24.5f, 0, -24.5f));
    // Rows follow each other in the index: 2 * 50 + 3 = 103, and 2500 is the first index past the
    // end.
    EXPECT_EQ(map.NodeAt(3, 2)->NodeInGridIndex(), 103);
    EXPECT_EQ(map.Index2Map(103), Vector2Int(3, 2));
    EXPECT_FALSE(map.NodeAt(50, 0) || map.NodeAt(-1, 1) || map.NodeAt(2500) || map.NodeAt(Vector3(25.1f, 0, 0)));
}

TEST_F(MapGridTest, RegionsMergeFromTheLastToTheFirst) {
    Map& map = StartMap(R"("regions": [
        { "Rect": [0, 0, 5, 1], "Tags": "Normal" },
        { "Rect": [-3, 0, 6, 3], "Tags": "Road" },
        { "Rect": [1, 0, 3, 2], "Tags": "Path" },
        { "Rect": [2, 1, 1, 1], "Tags": "Blocked" } ])");
    using enum Node::Tag;
    // Road and Path together make Sidewalk at (1, 1), and Blocked wins at (2, 1). Normal leaves a
    // lone Road or Path as it is, but turns the two together into Normal at (1, 0). A cell without
    // a region is Normal.
    std::pair<Vector2Int, Node::Tag> cases[] = {{{0, 0}, Road},     {{1, 0}, Normal},  {{3, 0}, Path},
                                                {{1, 1}, Sidewalk}, {{2, 1}, Blocked}, {{2, 2}, Road},
                                                {{3, 2}, Normal}};
    for (auto [cell, tag] : cases) EXPECT_EQ(map.NodeAt(cell)->Tags(), tag) << cell.x << ", " << cell.y;
}

TEST_F(MapGridTest, AreasDescendAndRingsGoAround) {
    Map& map = StartMap();
    EXPECT_EQ(PositionsOf(map.GetNodesInArea(Bounds{{1, 0, 1}, {2, 1, 2}})),
              (Cells{{26, 26}, {26, 25}, {25, 26}, {25, 25}}));
    EXPECT_TRUE(map.GetNodesInArea(RectInt{60, 60, 2, 2}).IsEmpty());
    // The ring is walked side by side, so a corner appears twice, once for each side. Cells
    // outside the grid are left out, as the next case shows.
    EXPECT_EQ(PositionsOf(map.GetNodesAroundArea({map.NodeAt(1, 1)->WorldPosition(), {1, 1, 1}})),
              (Cells{{0, 0}, {1, 0}, {2, 0}, {2, 0}, {2, 1}, {2, 2}, {2, 2}, {1, 2}, {0, 2}, {0, 2}, {0, 1}, {0, 0}}));
    EXPECT_EQ(PositionsOf(map.GetNodesAroundArea({map.NodeAt(0, 0)->WorldPosition(), {1, 1, 1}})),
              (Cells{{1, 0}, {1, 1}, {1, 1}, {0, 1}}));
}

TEST_F(MapGridTest, ANodeKeepsItsElementsByPriorityAndForgetsTheDestroyed) {
    Map& map = StartMap();
    Node& node = *map.NodeAt(0);
    Crate *a = &Put({}), *b = &Put({}), *c = &Put({}), *d = &Put({});
    // Higher priorities come first, and equal ones keep the order in which they were added.
    for (auto [crate, priority] : {std::pair{a, 0}, {b, 3}, {c, 0}, {d, 1}}) map.ObjectAdd(crate, &node, priority);
    EXPECT_EQ(node.GetObjects({}, 0), (std::vector<IMapObject*>{b, d, a, c}));
    EXPECT_EQ(node.GetObject(), a);
    EXPECT_FALSE(node.Contains(*b, true));
    EXPECT_FALSE(node.IsFree(a));

    DestroyNow(c);
    DestroyNow(b);
    // Only elements of priority 0 occupy a cell. It was not free for a while c shared it, but d
    // with priority 1 does not count.
    EXPECT_TRUE(node.IsFree(a));
    EXPECT_EQ(node.GetObject({}, 0), d);
    EXPECT_EQ(node.Count(), 2);
}

TEST_F(MapGridTest, ATallObjectStampsTheRowsThatItHides) {
    Map& map = StartMap();
    // At a pitch of 30° a row stands for 0.816 of height.
    Crate& tower = Put({0, 0, 0}, {2, 1.6f, 2});
    EXPECT_EQ(CellsOf(tower), (Cells{{24, 24}, {25, 24}, {24, 25}, {25, 25}}));
    EXPECT_EQ(CellsOf(tower, 1), (Cells{{26, 25}, {25, 26}, {26, 26}, {26, 26}}));
    EXPECT_EQ(CellsOf(tower, 2).size(), 4u);
    EXPECT_EQ(CellsOf(tower, 3), Cells{});
    EXPECT_TRUE(map.NodeAt(26, 26)->IsFree());
    EXPECT_EQ(map.GetObject({1.5f, 0, 0.5f}, 0), &tower);
    EXPECT_EQ(map.GetObject({2.95f, 0, 2.99f}, 0), nullptr) << "above the roof";

    tower.unclickableByNode = true;
    // A changed flag takes effect when the object is put again. The first flag removes the stamps
    // and keeps the footprint, while dynamic removes both.
    map.ObjectPut(&tower);
    EXPECT_EQ(map.NodeAt(26, 26)->Count(), 0);
    EXPECT_EQ(map.GetObject({0.5f, 0, 0.5f}, 0), nullptr);
    EXPECT_EQ(CellsOf(tower).size(), 4u);

    tower.dynamic = true;
    map.ObjectPut(&tower);
    EXPECT_EQ(CellsOf(tower), Cells{});
}

TEST_F(MapGridTest, SnappingPutsFootprintsOnWholeCellsInsideTheGrid) {
    StartMap();
    // An odd side is centred on a cell and an even one on a border, so 1.2 becomes 1.5 for 3 and 1
    // for 2. The flag swaps the sides. At the edge half the side is kept inside: 25 - 1.5 = 23.5.
    EXPECT_EQ(Map::SnapToNavGrid({1.2f, 4, 1.2f}, {3, 1, 2}, false), Vector3(1.5f, 4, 1));
    EXPECT_EQ(Map::SnapToNavGrid({1.2f, 0, 1.2f}, {3, 1, 2}, true), Vector3(1, 0, 1.5f));
    EXPECT_EQ(Map::SnapToNavGrid({99, 0, -99}, {3, 1, 2}, false), Vector3(23.5f, 0, -24));
}

static int lateVetoAsked = 0;
static bool Refuse(IMapObject&, Node&) { return false; }
// The raised count is never zero, so this agrees each time it is asked.
static bool CountAndAgree(IMapObject&, Node&) { return ++lateVetoAsked; }

TEST_F(MapGridTest, TheFirstVetoEndsTheAsking) {
    StartMap();
    Crate& crate = Put({0.5f, 0, 0.5f});
    Map::IsNodeAvailable.Add<&Refuse>();
    Map::IsNodeAvailable.Add<&CountAndAgree>();
    EXPECT_FALSE(Map::CheckFreeSpace(&crate, crate.Position()));
    EXPECT_EQ(lateVetoAsked, 0);

    Map::IsNodeAvailable.Remove<&Refuse>();
    EXPECT_TRUE(Map::CheckFreeSpace(&crate, crate.Position()));
    EXPECT_FALSE(Map::CheckFreeSpace(&crate, {80, 0, 0}));
}

TEST_F(MapGridTest, TheSearchGoesSideBySideThroughItsRings) {
    StartMap();
    Crate& crate = Put({9.5f, 0, 9.5f});
    Vector3 found, start{0.5f, 0, 0.5f};
    for (Vector2 next : {Vector2{0, 0}, {-1, 0}, {-1, 1}, {-1, -1}, {1, 0}, {1, 1}, {1, -1}, {0, -1}, {0, 1}}) {
        ASSERT_TRUE(Map::FindFreeSpace(&crate, start, found));
        EXPECT_EQ(found, start + Vector3(next.x, 0, next.y));
        // Fills the place just found, which forces the next search one step further. After nine
        // places the default reach is used up, and found falls back to start.
        Put(found);
    }
    EXPECT_FALSE(Map::FindFreeSpace(&crate, start, found));
    EXPECT_EQ(found, start);
    EXPECT_TRUE(Map::FindFreeSpace(&crate, start, found, 2));
    EXPECT_EQ(found, Vector3(-1.5f, 0, 0.5f));
}

TEST_F(MapGridTest, TheSearchNeverPushesAFootprintOverTheEdge) {
    StartMap();
    Crate& crate = Put({}, {2, 0, 2});
    // Takes the cell at x from -24 to -23 and z from 0 to 1. Steps down in x would leave the grid
    // at -25, and of the steps up only the one with z - 1 clears this crate.
    Put({-23.5f, 0, 0.5f});
    Vector3 found;
    ASSERT_TRUE(Map::FindFreeSpace(&crate, {-24, 0, 0}, found));
    EXPECT_EQ(found, Vector3(-23, 0, -1));
}
