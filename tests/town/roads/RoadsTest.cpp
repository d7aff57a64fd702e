/*
 * Lays, crosses, deletes, saves and reloads the two kinds of road, a street with cells 3 wide and
 * a footpath with cells 1 wide, on the town's map. Points first go in unconfirmed through
 * TryCreatePoint; ConfirmChanges pays for them and keeps them, CancelChanges takes them back. Both
 * roads write to the same node tags and change each other's point types where they meet, so many
 * checks look at both. Whole turns that shared state into one string, which makes "nothing has
 * changed" a single comparison. Saved points count from the road's own object, while the tests
 * name places in world coordinates.
 */
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Sprite.h"
#include "state/player/PlayerData.h"
#include "support/EntityTest.h"
#include "town/roads/Highway.h"
#include "town/roads/Path.h"
#include "world/map/Map.h"

using enum RoadPointType;
using testing::HasSubstr;

namespace {

// The town's own land and roads, and on it one building and one that is still hidden.
class Roads : public EntityTest {
protected:
    // The kinds are defined here so that prices and sizes are known: a street cell costs 25, a
    // footpath cell 3, a hut covers 2 by 2. The roadless area runs from x = 7 to 10 and from z =
    // -9 to -8.
    void StartTown() {
        HideData("tables/entities");
        EntityKind("town/hut", R"({ "components": { "MAP": { "Size": [2, 1, 2] } } })");
        for (const char* road : {"street", "footpath"})
            EntityKind(Format("roads/{0}", road), Format(R"({ "components": { "SHOP": { "shopPacks": [
                { "Item": { "item": "coins", "count": {0} } }] } } })",
                                                         road[0] == 's' ? 25 : 3));
        StartPlayer(R"({ "use": "village/Map" }, { "use": "village/Areas" }, { "use": "roads/Roads" },
            { "roadlessGround": { "areas": [[7, -9, 3, 1]] } })");
        Give("coins", 1000);
    }
    static Highway& Street() { return *Highway::Instance(); }
    static Path& Footpath() { return *Path::Instance(); }
    static Node::Tag TagAt(float x, float z) { return Map::Instance()->NodeAt(Vector3(x, 0, z))->Tags(); }
    // Throws when there is no point, so a wrong place ends the test with its coordinates instead
    // of following a null pointer.
    static RoadPointType TypeAt(RoadBase& road, float x, float z) {
        RoadPoint::Shared point = road.GetRoadPoint({x, 0, z});
        return point ? point->Type : throw std::runtime_error(Format("No point at {0}, {1}", x, z));
    }
    // All points with their types, and all tags of the map.
    static std::string Whole() {
        // Both parts come in a fixed order, the points as their container sorts them and the tags
        // by node index, so two texts are equal exactly when both states are.
        std::string told;
        for (RoadBase* road : std::initializer_list<RoadBase*>{&Street(), &Footpath()})
            for (const auto& [key, point] : road->Points())
                told += Format("{0} {1}{2}, ", key, point->Type, point->IsCross ? "x" : "");
        for (int index = 0; const Node* node = Map::Instance()->NodeAt(index); ++index)
            told += char('0' + int(node->Tags()));
        return told;
    }
    // Leaves the points unconfirmed. They can still be cancelled and nothing is paid yet.
    static void Lay(RoadBase& road, std::initializer_list<Vector2> places) {
        for (Vector2 place : places) road.TryCreatePoint(Vector3(place.x, 0, place.y));
    }
    static void LayForGood(RoadBase& road, std::initializer_list<Vector2> places) {
        Lay(road, places);
        road.ConfirmChanges(false);
    }
    static void DeleteAt(RoadBase& road, float x, float z) {
        // GetLine gives the whole part of road that the point belongs to, so more than the one
        // point may go. The refresh afterwards lets the other road's types follow.
        road.Delete(road.GetLine(road.GetRoadPoint({x, 0, z})));
        RoadBase::RefreshAll();
    }
};

// Which sides of the picture a road leaves by, as it is drawn: 1 right, 2 left, 4 down, 8 up.
int SidesOf(std::string_view picture) {
    const std::pair<std::string_view, int> sides[] = {{"_single", 0}, {"_end", 1}, {"_straight", 3},
                                                      {"_turn", 5},   {"_t", 7},   {"_four", 15}};
    for (auto [name, open] : sides)
        if (picture.ends_with(name)) return open;
    // An unknown picture has all bits set, so it counts as open on every side and fails for each
    // type but the full crossing.
    return -1;
}

}

TEST_F(Roads, EveryPieceIsDrawnTowardItsNeighbours) {
    StartTown();
    for (RoadBase* road : std::initializer_list<RoadBase*>{&Street(), &Footpath()})
        for (int type = 0; type < 16; ++type) {
            const Vector2 steps[] = {{1, 0}, {-1, 0}, {0, -1}, {0, 1}};
            std::vector<Vector2> points{{30, 30}};
            // The bits of type choose the neighbours in the order of steps. Type 5 has bits 0 and
            // 2, so it gets one at +x and one at -z.
            for (int i = 0; i < 4; ++i)
                if (type >> i & 1) points.push_back(points[0] + steps[i] * Vector2(road->CellWidth, road->CellHeight));
            road->Init(points);
            road->ReBuild();
            RoadPoint::Shared middle = road->Points().at(RoadBase::PointAddress(30, 30));
            ASSERT_EQ(int(middle->Type), type);

            const RoadPointSettings& look = middle->GetPointSetting(road->Settings);
            ASSERT_EQ(look.Type, middle->Type);
            // The mesh has four vertices for each point, in the order of the points. The point's
            // place in the container is therefore the index of its quad.
            const auto quad = size_t(std::distance(road->Points().begin(), road->Points().find("30_30")));
            auto vertices = std::span(road->GetComponent<MeshRenderer>()->GetMesh().Vertices()).subspan(quad * 4, 4);
            Vector2 uvMiddle{};
            for (const auto& vertex : vertices) uvMiddle += vertex.uv * 0.25f;
            int drawn = 0;
            for (int i = 0; i < 4; ++i) {
                // The two corners on that side of the world show one side of the picture.
                Vector2 side{};
                for (const auto& vertex : vertices)
                    if (glm::dot(Vector2(vertex.position.x, vertex.position.z) - points[0], steps[i]) > 0)
                        side += vertex.uv - uvMiddle;
                bool acrossPicture = std::abs(side.x) > std::abs(side.y);
                // The longer part of the sum tells which side of the picture is shown. The answers
                // 0 to 3 are the bit numbers used in SidesOf.
                int pictureSide = acrossPicture ? (side.x > 0 ? 0 : 1) : (side.y < 0 ? 2 : 3);
                // Moves the bit from the picture's side to the world's. A turn is 5, right and
                // down; if its lower side faces up in the world, bit 2 of the picture sets bit 3
                // here.
                drawn |= (SidesOf(look.sprite->Name()) >> pictureSide & 1) << i;
            }
            EXPECT_EQ(drawn, type) << look.sprite->Name();
        }
}

TEST_F(Roads, PointsSnapTowardTheRoadsObject) {
    StartTown();
    // With cells of 3, exact halves go toward the object: 1.5 lies between 0 and 3 and becomes 0,
    // 4.5 becomes 3. Just past the half, -1.6 becomes -3.
    const std::pair<float, float> cases[] = {{4.4f, 3}, {1.5f, 0},   {-1.6f, -3}, {-1.5f, 0},
                                             {4.5f, 3}, {-4.6f, -6}, {3, 3}};
    for (auto [offset, snapped] : cases) {
        Vector3 origin = Street().GetObject().Position();
        // The second coordinate is the negated offset, so each case tests both signs.
        EXPECT_EQ(RoadPoint(origin + Vector3(offset, 0, -offset), Street()).Point, Vector2(snapped, -snapped))
            << offset;
    }
    // The address cuts toward zero: -0.9 gives 0, not -1 and not "-0".
    EXPECT_EQ(RoadBase::PointAddress(0.9f, -0.9f), "0_0");
    EXPECT_EQ(RoadBase::PointAddress(12, -3), "12_-3");
}

TEST_F(Roads, AFootpathCrossesTheStreetAndOnlyItsOwnCellsCost) {
    StartTown();
    const std::string before = Whole();
    auto cross = [] {
        Lay(Footpath(), {{-2.5f, -17.5f}, {-1.5f, -17.5f}, {-0.5f, -17.5f}, {0.5f, -17.5f}, {1.5f, -17.5f}});
    };
    cross();
    // A finger that rests on the band, on a point or where none can lie.
    EXPECT_EQ(AllocationsIn([] {
                  Lay(Footpath(), {{-0.5f, -17.5f}, {1.5f, -17.5f}, {15.5f, 5.5f}, {-13.5f, 4.5f}});
              }),
              0);
    EXPECT_EQ(Footpath().UnconfirmedPoints().size(), 5);
    // The street covers x from -2 to 1, so three of the five cells lie on it and are free. The
    // outer two cost 3 each.
    EXPECT_EQ(Footpath().GetPrice().Count(), 6);
    EXPECT_EQ(TypeAt(Street(), -0.5f, -17.5f), CrossTB);
    EXPECT_EQ(TypeAt(Footpath(), -1.5f, -17.5f), CrossRight);
    EXPECT_EQ(TypeAt(Footpath(), 0.5f, -17.5f), CrossLeft);
    // The middle of the crossing belongs to the street; the footpath has points on the two rims
    // only.
    EXPECT_FALSE(Footpath().GetRoadPoint({-0.5f, 0, -17.5f}));
    // Cancelling leaves no trace.
    Footpath().CancelChanges();
    EXPECT_EQ(Whole(), before);
    // Nor does a payment that is refused.
    Items().RemoveItem(Stack("coins", 1000));
    cross();
    Footpath().ConfirmChanges(false);
    EXPECT_EQ(Whole(), before);
    // A refused payment drops the laid points as a cancel does, so they are not left waiting for a
    // later confirmation.
    EXPECT_TRUE(Footpath().UnconfirmedPoints().empty());
    Give("coins", 1000);

    cross();
    Footpath().ConfirmChanges(false);
    EXPECT_EQ(Count("coins"), 994);
    // From outside to the middle: plain footpath, the rim of the crossing, the street itself.
    EXPECT_EQ(TagAt(-2.5f, -17.5f), Node::Tag::Path);
    EXPECT_EQ(TagAt(-1.5f, -17.5f), Node::Tag::Sidewalk);
    EXPECT_EQ(TagAt(-0.5f, -17.5f), Node::Tag::Road);

    // Along x, it has the other two rims. The end of a street is no crossing.
    LayForGood(Footpath(), {{20.5f, -7.5f}, {20.5f, -6.5f}, {20.5f, -5.5f}, {20.5f, -4.5f}, {20.5f, -3.5f}});
    EXPECT_EQ(TypeAt(Street(), 20.5f, -5.5f), CrossLR);
    EXPECT_EQ(TypeAt(Footpath(), 20.5f, -6.5f), CrossTop);
    EXPECT_EQ(TypeAt(Footpath(), 20.5f, -4.5f), CrossBottom);
    LayForGood(Street(), {{2.5f, -20.5f}});
    LayForGood(Footpath(), {{3.5f, -20.5f}});
    // The street reaches x = 4 here, so the footpath cell at 3.5 is on its rim and gets a rim
    // type, while the street's point keeps the type of an end.
    EXPECT_EQ(TypeAt(Street(), 2.5f, -20.5f), Right);
    EXPECT_EQ(TypeAt(Footpath(), 3.5f, -20.5f), CrossLeft);

    DeleteAt(Footpath(), -1.5f, -17.5f);
    // One remaining rim is enough to keep the crossing. It becomes a plain line again when the
    // second goes too.
    EXPECT_EQ(TypeAt(Street(), -0.5f, -17.5f), CrossTB);
    DeleteAt(Footpath(), 0.5f, -17.5f);
    EXPECT_EQ(TypeAt(Street(), -0.5f, -17.5f), LineUD);
}

TEST_F(Roads, AStreetOverAFootpathMakesACrossingAndLeavesThePavingWhenItGoes) {
    StartTown();
    // Read before anything is laid, to compare with once the street has come and gone.
    const Node::Tag paved = TagAt(2.5f, -26.5f);
    LayForGood(Footpath(), {{2.5f, -18.5f}, {2.5f, -19.5f}, {2.5f, -20.5f}, {2.5f, -21.5f}, {2.5f, -22.5f}});
    LayForGood(Street(), {{2.5f, -20.5f}, {5.5f, -20.5f}, {2.5f, -26.5f}});
    EXPECT_EQ(TypeAt(Street(), 2.5f, -20.5f), Right);
    EXPECT_EQ(TypeAt(Footpath(), 2.5f, -19.5f), CrossBottom);
    // The new street covers z from -22 to -19. It takes over the middle cell from the footpath and
    // turns the cells beside it into rims.
    EXPECT_FALSE(Footpath().GetRoadPoint({2.5f, 0, -20.5f}));

    DeleteAt(Street(), 2.5f, -20.5f);
    EXPECT_EQ(TagAt(2.5f, -20.5f), Node::Tag::Normal);
    // The rim was a footpath before and becomes one again, whereas the middle lost its footpath
    // point to the street and is bare ground.
    EXPECT_EQ(TagAt(2.5f, -19.5f), Node::Tag::Path);
    DeleteAt(Street(), 2.5f, -26.5f);
    EXPECT_EQ(TagAt(2.5f, -26.5f), paved);
}

TEST_F(Roads, APartEndsAtJunctionsAndAtWhatStaysForGood) {
    StartTown();
    LayForGood(Footpath(), {{2.5f, 20.5f}, {3.5f, 20.5f}, {4.5f, 20.5f}, {5.5f, 20.5f}, {4.5f, 21.5f}, {4.5f, 22.5f}});
    auto length = [](RoadBase& road, float x, float z) { return road.GetLine(road.GetRoadPoint({x, 0, z})).size(); };
    // The cells at 2.5 and 3.5. The junction at 4.5 is not counted, or the part would have three.
    EXPECT_EQ(length(Footpath(), 2.5f, 20.5f), 2);
    EXPECT_EQ(length(Footpath(), 4.5f, 20.5f), 4);
    EXPECT_EQ(length(Footpath(), 4.5f, 22.5f), 2);
    // An empty line means that there is nothing here to delete: this stretch of street stays for
    // good.
    EXPECT_EQ(length(Street(), -0.5f, -17.5f), 0);
}

TEST_F(Roads, ARoadLiesOnlyWhereItCan) {
    StartTown();
    Create("hut", {-5, 0, -13});
    EntityBase& hidden = Create("hut", {4, 0, 27});
    // Hiding the view must not free the ground. The hut covers x from 3 to 5 and z from 26 to 28,
    // which includes the place tested below.
    if (hidden.ViewGameObject()) hidden.ViewGameObject()->SetActive(false);
    const std::tuple<const char*, Vector2, bool> cases[] = {
        {"the farm", {5.5f, 0.5f}, true},        {"public ground", {6.5f, 21.5f}, true},
        {"land for sale", {15.5f, 5.5f}, false}, {"the pond", {-13.5f, 4.5f}, false},
        {"a building", {-4.5f, -13.5f}, false},  {"what is still hidden", {4.5f, 27.5f}, false},
        {"the counters", {8.5f, -8.5f}, false},  {"beyond the map", {-0.5f, -40.5f}, false},
    };
    for (const auto& [what, place, isFree] : cases) {
        EXPECT_EQ(RoadPoint(Vector3(place.x, 0, place.y), Footpath()).IsAvailible(), isFree) << what;
        EXPECT_EQ(RoadPoint(Vector3(place.x, 0, place.y), Street()).IsAvailible(), isFree) << what;
    }
    // Only in part on the map.
    EXPECT_FALSE(RoadPoint(Vector3(29.5f, 0, -2.5f), Street()).IsAvailible());
}

TEST_F(Roads, AllIsTheSameAfterASaveAndAfterAVisit) {
    StartTown();
    const std::string fresh = Whole();
    LayForGood(Street(), {{2.5f, -17.5f}, {2.5f, -20.5f}});
    LayForGood(Footpath(), {{-2.5f, -23.5f}, {-1.5f, -23.5f}, {-0.5f, -23.5f}, {0.5f, -23.5f}, {1.5f, -23.5f}});
    // One of the points the town starts with, so the save also has to remember what was removed.
    // Otherwise it would be back after loading.
    DeleteAt(Footpath(), -4.5f, 5.5f);
    const std::string changed = Whole();

    VisitFriend();
    // The friend's town has the roads of a new one, which shows that none of the player's changes
    // leak into the visit.
    EXPECT_EQ(Whole(), fresh);
    ReturnHome();
    EXPECT_EQ(Whole(), changed);
    Restart();
    EXPECT_EQ(Whole(), changed);
}

TEST_F(Roads, AFarmFromBeforeTheRoadsKeepsItsBuildingsClear) {
    StartTown();
    Create("hut", {-5, 0, 5});
    // Player data that says nothing of roads, so the town's own roads are laid, but around the hut
    // that already stands there.
    LoadWith({{std::string(PlayerData::Key), "{}"}});
    EXPECT_FALSE(Footpath().GetRoadPoint({-4.5f, 0, 5.5f}));
    // The hut reaches from x = -6 to -4, so -3.5 is the first cell beside it, and the footpath now
    // ends there.
    EXPECT_EQ(TypeAt(Footpath(), -3.5f, 5.5f), Left);
    EXPECT_EQ(TagAt(-4.5f, 5.5f), Node::Tag::Normal);
}

TEST_F(Roads, OnlyPointsOfItsGridAndOnTheMapAreRead) {
    StartTown();
    // A step along x would lead from the first to itself.
    const std::string points = R"([[0.9, 10, 0], [900, 10, 0], [12, 10, 0]])";
    LoadWith({{std::string(PlayerData::Key), Format(R"({ "path": { "path": {0} } })", points)}});
    // 0.9 falls between the cells and 900 beyond the map, which leaves the point at 12.
    EXPECT_EQ(Footpath().Points().size(), 1);

    // One for each cell, and one more.
    JsonArray all;
    for (int index = 0; const Node* node = Map::Instance()->NodeAt(index); ++index) {
        // Converts each node's place to the road's own grid, the form in which points are saved.
        const Vector2 point = RoadPoint(node->WorldPosition(), Footpath()).Point;
        all.Add(JsonArray({point.x, point.y, false}));
    }
    for (bool fits : {true, false}) {
        LoadWith({{std::string(PlayerData::Key), JsonObject{{"path", JsonObject{{"path", all}}}}.ToJson()}});
        EXPECT_EQ(Me().Loaded(), fits);
        // The extra entry repeats the first, so the number of different places stays the same. The
        // limit is on how many entries there are, and exceeding it fails the whole load.
        all.Add(all[0]);
    }
    EXPECT_TRUE(TookOneError("more points than the map has cells"));
}

TEST_F(Roads, DamagedPointsCostNoOthers) {
    StartTown();
    LoadWith({{std::string(PlayerData::Key),
               R"({ "highway": { "highway": [7, [3], [3, -12, false], ["9", -12, "x"], [1e30, 0, 0]] },
        "path": { "path": "none" } })"}});
    // Two entries are reported, the bare 7 and the one with a single value. The far point and the
    // text in place of a list raise no error.
    EXPECT_THAT(TakeErrors(),
                testing::ElementsAre(HasSubstr("Point doesn't have 3 values: 7"), HasSubstr("3 values: [3]")));
    // The saved 3, -12 counts from the street's object at -0.5, -5.5, hence 2.5, -17.5.
    EXPECT_EQ(TypeAt(Street(), 2.5f, -17.5f), Right);
    // The entry with "9" as text is read as the number 9: 9 - 0.5 = 8.5.
    EXPECT_TRUE(Street().GetRoadPoint({8.5f, 0, -17.5f}));
    // With no usable list the footpath falls back to the points the town starts with.
    EXPECT_TRUE(Footpath().GetRoadPoint({-4.5f, 0, 5.5f}));
    EXPECT_EQ(TypeAt(Street(), -0.5f, 24.5f), CrossRailway);
    EXPECT_TRUE(Me().Save(true));
}
