/*
 * Checks where the map lets an object stand, and how an update moves authored entities off
 * occupied cells. Fits() asks about a place without moving the object there, so a test can try
 * several in a row. The rules come from the kinds and from a list of checkers, which are written
 * as data before StartOnMap().
 */
#include "support/MapObjectTest.h"
#include "world/checkers/SafetyZones.h"

namespace {

class PlacementRules : public MapObjectTest {
protected:
    static bool Fits(const EntityBase& entity, Vector3 at) { return Map::CheckFreeSpace(&ViewOf(entity), at); }
};

TEST_F(PlacementRules, ASafetyRingIsOnlyForThoseWhoKeepIt) {
    Building("tower", R"("Size": [2, 3, 2], "UseSafety": true)");
    Building("bench", R"("Size": [1, 1, 1])");
    StartOnMap();
    EntityBase &left = Create("tower", {0, 0, 0}), &right = Create("tower", {3, 0, 0});
    EntityBase& bench = Create("bench", {9.5, 0, 9.5});
    const Vector3 between{1.5, 0, 0.5}, corner{-1.5, 0, -1.5};

    // The tower's 2 by 2 cells with a ring one cell wide make 4 × 4 - 4 = 12.
    EXPECT_EQ(SafetyZones::GetSafetyNodes(&ViewOf(left)).size(), 12);
    EXPECT_FALSE(Fits(bench, corner));
    EXPECT_TRUE(Fits(bench, {-2.5, 0, 0.5}));
    // A tower may enter another's ring but not its cells. At x = 1 it covers 0 to 2 and just
    // touches the right one; at x = 2 it reaches 3 and overlaps it.
    EXPECT_TRUE(Fits(left, {1, 0, 0}));
    EXPECT_TRUE(Fits(left, {5, 0, 0})) << "also from where it isn't yet";
    EXPECT_FALSE(Fits(left, {2, 0, 0}));

    left.Destroy();
    EXPECT_TRUE(Fits(bench, corner));
    // This cell lay in both rings, and the right tower's alone still closes it.
    EXPECT_FALSE(Fits(bench, between));

    // The snap brings the far point back onto the map. In the corner two sides of the ring fall
    // away, which leaves 3 × 3 - 4 = 5 cells.
    right.SetViewObjectPosition(Map::SnapToNavGrid({-1000, 0, -1000}, right.Size(), false));
    ViewOf(right).ApplyToMap();
    EXPECT_TRUE(Fits(bench, between));
    EXPECT_EQ(SafetyZones::GetSafetyNodes(&ViewOf(right)).size(), 5) << "in the map's corner";
}

TEST_F(PlacementRules, WhatStoodInARingBeforeMayBePickedUpAndPutBack) {
    Building("tower", R"("Size": [2, 3, 2], "UseSafety": true)");
    Building("bench", R"("Size": [1, 1, 1])");
    StartOnMap();
    const Vector3 place{1.5, 0, 0.5};
    EntityBase& bench = Create("bench", place);
    // The tower covers x -1 to 1, so its ring falls on the bench that is already there.
    Create("tower", {0, 0, 0});
    EXPECT_FALSE(Fits(bench, place));
    Carry(bench, {4.5, 0, 0.5});
    // Once carried, the bench may return to the ring cell it was taken from, but not to the next
    // cell of the same ring.
    EXPECT_TRUE(Fits(bench, place));
    EXPECT_FALSE(Fits(bench, place + AxisForward));
}

TEST_F(PlacementRules, AKindsMaskPicksItsCheckers) {
    // A bit of the mask picks the checker at that index of this list, and the picked ones must all
    // agree. Mask 5 takes the first and the third: the first accepts grass, road and sidewalk, the
    // third leaves only the grass of these. Mask 0 asks none, so even the rock's cell passes.
    Data("components/ComponentMapObject.json", R"({ "NodeCheckers": [ { "is": "NodeCheckerFree" },
        { "is": "NodeCheckerTag", "TagMask": 20 }, { "is": "NodeCheckerTag", "TagMask": 1 },
        { "is": "NodeCheckerCategory", "AllowedCategories": ["ponds"] },
        { "is": "NodeCheckerCategory", "AllowNoObject": true } ] })");
    Data("tables/entities/ponds/_folder.json", "{}");
    Building("ponds/pond", R"("Size": [1, 0, 1])");
    Building("rock", R"("Size": [1, 1, 1])");
    Building("probe", R"("Size": [1, 1, 1])");
    StartOnMap();
    auto cell = [](int x) { return Vector3(float(x) + 0.5f, 0, 0.5f); };
    Map::Instance()->NodeAt(cell(1))->SetTags(Node::Tag::Road);
    Map::Instance()->NodeAt(cell(2))->SetTags(Node::Tag::Sidewalk);
    Create("pond", cell(3));
    Create("rock", cell(4));
    EntityBase& probe = Create("probe", cell(9));

    // Grass, road, sidewalk, pond, rock.
    const std::pair<int, std::string> cases[] = {{0, "+++++"}, {1, "+++--"},  {2, "-++--"}, {5, "+----"},
                                                 {8, "---+-"}, {16, "+++--"}, {-1, "-----"}};
    for (const auto& [mask, expected] : cases) {
        MapOf(probe).Settings().SetNodeCheckerMask(mask);
        std::string fits;
        for (int x = 0; x < 5; ++x) fits += Fits(probe, cell(x)) ? '+' : '-';
        EXPECT_EQ(fits, expected) << mask;
    }
}

TEST_F(PlacementRules, EveryPackOfAnUpdateMovesAuthoredEntitiesOffThePlayersOwn) {
    Data("tables/entities/trees/_folder.json", "{}");
    for (auto kind : {"trees/oak", "well", "statue", "bench"}) Building(kind, R"("Size": [1, 1, 1])");
    StartOnMap(R"({ "parts": [{ "is": "VCRepositionEntities", "Packs": [
        { "UpdateTo": "0.2", "Categories": ["trees"] },
        { "UpdateTo": "0.3", "Categories": [], "Entities": ["well", "bench", "statue"] } ] }],
      "entityPlacements": { "placements": [ { "number": 1, "kind": "oak", "Position": [0.5, 0, 0.5] },
                                            { "number": 2, "kind": "well", "Position": [5.5, 0, 0.5] },
                                            { "number": 3, "kind": "statue", "Position": [9.5, 0, 0.5] } ] } })");
    for (float x : {0.5f, 5.5f, 9.5f}) Create("bench", {x, 0, 0.5});
    SaveAndReload();
    EXPECT_EQ(Find("oak").Position(), Vector3(0.5, 0, 0.5)) << "saved by this version";

    LoadWith({{"ver", "0.1"}});
    ASSERT_TRUE(Entities().IsLoading());
    // The vote has to arrive while the entities are still loading, before the packs have moved
    // anything. It keeps the statue in place although a pack names it.
    MapOf(Find("statue")).IsClickableSet(&Me(), false, 1);
    AwaitEntities();
    EXPECT_EQ(StandingAt({-0.5, 0, 0.5}), &Find("oak"));
    // Version 0.1 is older than both packs, so both apply: one finds the oak by category, the
    // other the well by name, and each moves one cell. The bench is named too, but the player
    // built it, so it stays. The restart shows that the moves were saved.
    Restart();
    EXPECT_EQ(Find("oak").Position(), Vector3(-0.5, 0, 0.5));
    EXPECT_EQ(Find("well").Position(), Vector3(4.5, 0, 0.5));
    EXPECT_EQ(Find("statue").Position(), Vector3(9.5, 0, 0.5));
    EXPECT_EQ(Find("bench").Position(), Vector3(0.5, 0, 0.5));
}

}
