/*
 * Checks the part of an entity that ties it to the map: taps, votes on being clickable, saving,
 * and the points around its footprint. The tests place a barn and a shed as authored entities, act
 * on their map data, then look at the result from outside: in the view, in the grid cells or in
 * the saved JSON. The listeners are plain functions, so they write what they hear into a list at
 * file level, which Heard() hands over and empties.
 */
#include <gmock/gmock.h>

#include "camera/GameCamera.h"
#include "support/MapObjectTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;
bool consumes = false;

// The comma records the call before the answer is given. A true answer from the first stage ends
// the tap before the second.
bool First(bool isOwn) { return heard.push_back(isOwn ? "first" : "first, a friend's"), consumes; }
bool Indifferent(bool) { return heard.push_back("indifferent"), false; }
void Second(bool isOwn) { heard.push_back(isOwn ? "second" : "second, a friend's"); }
std::vector<std::string> Heard() { return std::exchange(heard, {}); }

class MapComponent : public MapObjectTest {
protected:
    MapComponent() {
        // Width and depth differ, so a flip changes the cells it covers. At (4, 6) that is x 3 to
        // 5 and z 4 to 8 unflipped, but x 2 to 6 and z 5 to 7 flipped.
        Building("barn", R"("Size": [2, 2, 4], "entrancePosition": [0, 0, -2], "preEntrancePosition": [1, 0, -3])");
        Building("shed", R"("Size": [1, 1, 1], "AllowOtherPlayerClicks": true)");
    }

    void StartWithBarn(bool flipped = false) {
        StartOnMap(Format(R"({ "entityPlacements": { "placements": [
            { "number": 1, "kind": "barn", "Position": [4, 0, 6], "IsFlipped": {0} },
            { "number": 2, "kind": "shed", "Position": [-8.5, 0, 0.5] } ] } })",
                          flipped ? "true" : "false"));
    }
    static void Listen(const EntityBase& entity) {
        MapOf(entity).OnSelectFirst.Add<&First>();
        MapOf(entity).OnSelectFirst.Add<&Indifferent>();
        MapOf(entity).OnSelectSecond.Add<&Second>();
    }
    // "null" means that the entity has a record without map data, "no record" that it isn't in the
    // section at all.
    static std::string Saved(const EntityBase& entity) {
        for (const JsonValue& record : SavedSection("en").GetArray("e"))
            if (record["eId"].As<EntityID>() == entity.ID()) return record["cm"]["MAP"].ToJson();
        return "no record";
    }
    static std::string Json(JsonObject members) { return members.ToJson(); }
};

TEST_F(MapComponent, WhatIsLoadedInTheFirstFrameStandsOnTheGrid) {
    StartWithBarn();
    EXPECT_EQ(StandingAt({4.5, 0, 6.5}), &Find("barn"));
}

TEST_F(MapComponent, ATapBringsTheCameraAndRunsTwoStages) {
    StartWithBarn();
    EntityBase& barn = Find("barn");
    Listen(barn);
    WorldTouches::LookAt({0, 0, 0});
    WorldTouches::Tap(barn.Position());
    EXPECT_THAT(Heard(), ElementsAre("first", "indifferent", "second"));
    EXPECT_TRUE(GameCamera::Instance()->IsShowing());

    WorldTouches::LookAt({0, 0, 0});
    consumes = true;
    MapOf(barn).FocusOnTap = false;
    WorldTouches::Tap(barn.Position());
    // Indifferent is still heard after First has consumed the tap: the first stage goes through
    // its listeners to the end, and one true among their answers is enough to skip the second.
    EXPECT_THAT(Heard(), ElementsAre("first", "indifferent"));
    EXPECT_FALSE(GameCamera::Instance()->IsShowing());

    MapOf(barn).IsClickableSet(&barn, false, 0);
    WorldTouches::Tap(barn.Position());
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(MapComponent, AFirstStageThatDestroysTheEntityEndsTheTap) {
    StartWithBarn();
    Listen(Find("barn"));
    // Added last, so the two before it are heard. It answers false, so it is the loss of the
    // entity that keeps the second stage from running, not a consumed tap.
    MapOf(Find("barn")).OnSelectFirst.Add<[](bool) { return Find("barn").Destroy(), false; }>();
    MapOf(Find("barn")).OnObjectSelect();
    EXPECT_THAT(Heard(), ElementsAre("first", "indifferent"));
}

TEST_F(MapComponent, ChangedSettingsReachTheViewThatStands) {
    StartWithBarn();
    EntityBase& barn = Find("barn");
    MapOf(barn).Settings().Draggable = false;
    MapOf(barn).OnSettingsChanged();
    EXPECT_FALSE(ViewOf(barn).Draggable());
    EXPECT_EQ(StandingAt({4.5, 0, 6.5}), &barn);
}

TEST_F(MapComponent, OnAFriendsFarmOnlyKindsThatAllowItAnswer) {
    StartWithBarn();
    VisitFriend();
    for (auto kind : {"barn", "shed"}) {
        Listen(Find(kind));
        MapOf(Find(kind)).OnObjectSelect();
        // The camera goes to both kinds, but the listeners are called for the shed alone, as its
        // kind sets AllowOtherPlayerClicks.
        EXPECT_EQ(GameCamera::Instance()->CurrentShowTargets().at(0), Find(kind).ViewGameObject());
    }
    EXPECT_THAT(Heard(), ElementsAre("first, a friend's", "indifferent", "second, a friend's"));
    ReturnHome();
    RunFor(0.1);
    EXPECT_EQ(StandingAt({4.5, 0, 6.5}), &Find("barn"));
}

TEST_F(MapComponent, TheHighestVoteDecidesAndAmongEqualsTheLastPlace) {
    StartWithBarn();
    EntityBase& barn = Find("barn");
    ComponentMapObjectData& map = MapOf(barn);
    const Object *a = &barn, *b = &Me(), *c = &Items();

    map.IsClickableSet(a, false, 0);
    EXPECT_FALSE(ViewOf(barn).IsClickable());
    map.IsClickableSet(b, true, 0);
    // Here a holds the first place and b the second. Voting again leaves a in the first, so b, the
    // last of equal priority, still decides.
    map.IsClickableSet(a, false, 0);
    EXPECT_TRUE(map.IsClickable()) << "a changed vote keeps its place";
    map.IsClickableReset(a);
    // The new vote moves into the first place, ahead of b, so its false loses until it is raised
    // to priority 1 below.
    map.IsClickableSet(c, false, 0);
    EXPECT_TRUE(map.IsClickable()) << "a new vote takes the vacant place";
    map.IsClickableSet(c, false, 1);
    EXPECT_FALSE(map.IsClickable());

    map.SetDraggable(false);
    // Votes and settings stay with the entity, so a newly created view has to take them over.
    barn.ViewObjectDestroy();
    barn.ViewObjectCreate();
    EXPECT_FALSE(ViewOf(barn).IsClickable());
    EXPECT_FALSE(ViewOf(barn).Draggable());
    EXPECT_EQ(StandingAt({4.5, 0, 6.5}), &barn);
    map.IsClickableReset(b);
    map.IsClickableReset(c);
    EXPECT_TRUE(ViewOf(barn).IsClickable());
}

TEST_F(MapComponent, SavesOnlyWhatDiffersFromTheAuthoredState) {
    StartWithBarn(true);
    EntityBase &authored = Find("barn"), &built = Create("barn", {-3, 0, -6});
    // The authored flip comes from the placement, so it is no difference to save. The built barn
    // has no placement, so its position is saved.
    EXPECT_EQ(Saved(authored), "null");
    EXPECT_EQ(Saved(built), Json({{"px", -3.f}, {"pz", -6.f}}));

    MapOf(authored).SetFlipped(false);
    MapOf(built).SetFlipped(true);
    // The size is given and saved unflipped: 2 by 6 here, which the flip turns into 6 by 2 on the
    // grid.
    MapOf(built).SetMapSize({2, 1, 6});
    EXPECT_EQ(Saved(authored), Json({{"f", false}}));
    EXPECT_EQ(Saved(built), Json({{"x", 2.f}, {"y", 1.f}, {"z", 6.f}, {"px", -3.f}, {"pz", -6.f}, {"f", true}}));

    EntityID id = built.ID();
    Restart();
    EntityBase& again = *Entities().GetEntityByID(id);
    EXPECT_FALSE(ViewOf(Find("barn")).IsFlipped());
    EXPECT_TRUE(ViewOf(again).IsFlipped());
    EXPECT_EQ(again.Size(), Vector3(6, 1, 2));
    EXPECT_EQ(MapOf(again).WorldSize(), Vector3(2, 2, 4));
    // At (-3, -6) the flipped footprint covers x -6 to 0 and z -7 to -5. The second point would be
    // covered only without the flip.
    EXPECT_EQ(StandingAt({-5.5, 0, -6.5}), &again);
    EXPECT_EQ(StandingAt({-3.5, 0, -7.5}), nullptr);

    MapOf(again).SetMapSize({2, 2, 4});
    MapOf(again).SetFlipped(false);
    EXPECT_EQ(Saved(again), Json({{"px", -3.f}, {"pz", -6.f}}));
}

TEST_F(MapComponent, ASaveDuringADragKeepsThePlaceAndFlipFromBeforeIt) {
    StartWithBarn();
    EntityBase& barn = Find("barn");
    Carry(barn, {0, 0, 4});
    WorldTouches::Release();
    ViewOf(barn).SetFlipped(true);
    // The drag isn't accepted yet, so the save still describes the barn as it was picked up.
    EXPECT_EQ(Saved(barn), "null");
    ASSERT_TRUE(Map::Instance()->DragAccept(false));
    const std::string moved = Json({{"px", 0.f}, {"pz", 4.f}, {"f", true}});
    EXPECT_EQ(Saved(barn), moved);

    Carry(barn, {4, 0, 6});
    EXPECT_EQ(Saved(barn), moved) << "while it hovers over its authored place";
}

TEST_F(MapComponent, AnOlderVersionsPositionStandsInTheEntitysOwnRecord) {
    StartOnMap();
    std::string section = Format(R"({"e":[{"eId":{0},"sId":{1},"x":7,"cm":{"MAP":{"x":2,"px":1,"pz":3}} }]})",
                                 EntityIDs::Built(1), Kind("barn").id);
    LoadEntities(section);
    EXPECT_EQ(Find("barn").Position(), Vector3(1, 0, 3));
    // A saved size replaces the kind's as a whole: the missing y and z read as 0, not as the
    // kind's 2 and 4.
    EXPECT_EQ(MapOf(Find("barn")).MapSize(), Vector3(2, 0, 0));

    LoadWith({{"en", section}, {"ver", "0.1"}});
    AwaitEntities();
    // For version 0.1 the record's own x wins over px. The record has no z, so pz still gives the
    // 3.
    EXPECT_EQ(Find("barn").Position(), Vector3(7, 0, 3));
}

TEST_F(MapComponent, PointsTurnWithTheFlipAndNeedNoView) {
    StartWithBarn(true);
    EntityBase& barn = Find("barn");
    barn.ViewObjectDestroy();
    ComponentMapObjectData& map = MapOf(barn);
    // The flip swaps x and z of the authored offsets: (0, -2) becomes (-2, 0) and (1, -3) becomes
    // (-3, 1), both added to (4, 6).
    EXPECT_EQ(map.EntrancePosition(), Vector3(2, 0, 6));
    EXPECT_EQ(map.PreEntrancePosition(), Vector3(1, 0, 7));

    std::set<std::string> sides, frontSides;
    auto sideOf = [&](Vector3 point) {
        // Flipped, the barn measures 4 by 2, so a border 0.5 outside it lies 2.5 and 1.5 from the
        // centre. Divided by these, a border point has a larger share of exactly 1, whose axis and
        // sign name the side.
        Vector3 share = (point - barn.Position()) / Vector3(2.5f, 1, 1.5f);
        EXPECT_FLOAT_EQ(std::max(std::abs(share.x), std::abs(share.z)), 1);
        return std::abs(share.x) > std::abs(share.z) ? (share.x > 0 ? "+x" : "-x") : (share.z > 0 ? "+z" : "-z");
    };
    for (int i = 0; i < 50; ++i) {
        sides.insert(sideOf(map.RandomBorderPosition(false, 0.5f)));
        frontSides.insert(sideOf(map.RandomBorderPosition(true, 0.5f)));
        EXPECT_TRUE((Bounds{barn.Position(), {4, 0, 2}}.Contains(map.RandomInsidePosition())));
    }
    EXPECT_EQ(sides.size(), 4);
    EXPECT_THAT(frontSides, ElementsAre("+x", "+z"));
}

TEST_F(MapComponent, AViewWithoutAMapObjectIsOneClearError) {
    EntityKind("ghost", R"({ "prefab": { "name": "ghost" }, "components": { "MAP": {} } })");
    StartOnMap();
    // The ghost's prefab has no MapObject part, so selecting it has to end in a single error.
    MapOf(Create("ghost")).OnObjectSelect();
    EXPECT_TRUE(TookOneError("no MapObject"));
}

}
