/*
 * Sends people and animals across the town's walk surface and judges the way they took. A test
 * places a unit, gives it a target and steps the game until the movement ends. The positions
 * sampled on the way form a track, which is measured by the ground beneath it, its length, its
 * last point and the rectangles it enters. Where a road, a collector or an obstacle is under test,
 * walks before and after the change are compared.
 */
#include "engine/scene/Templates.h"
#include "engine/system/Random.h"
#include "engine/walk/WalkAgent.h"
#include "engine/walk/WalkObstacle.h"
#include "engine/walk/WalkSurface.h"
#include "support/GameTest.h"
#include "town/roads/Highway.h"
#include "town/roads/Path.h"
#include "town/units/TownUnit.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"

namespace {

// Holds a single source that a test may replace. The vector gets a copy, so a new piece counts
// from the next Collect on.
struct Footpath : NavMeshCollector {
    void Collect(std::vector<WalkSource>& sources, const WalkSurface&) override { sources.push_back(piece); }
    WalkSource piece;
};

// The town's own map and surface, without anything on it.
class Navigation : public GameTest {
protected:
    using Track = std::vector<Vector3>;

    Navigation() {
        Build(R"({ "children": [{ "use": "village/Walking" }, { "use": "village/Map" }, { "use": "roads/Roads" }] })");
        Frames();
    }
    static TownUnit& Person(Vector3 position) {
        return *Instantiate(*Templates::Find("characters/Person"), position).GetComponent<TownUnit>();
    }
    // The position is the middle of the footprint: at (-20, -20) with 4 by 4 it covers -22 to -18
    // on both axes.
    static WalkObstacle& Obstacle(Vector3 position, float width, float depth) {
        auto& obstacle = SceneObject::Create("obstacle").AddComponent<WalkObstacle>();
        obstacle.GetObject().SetPosition(position);
        obstacle.size = {width, 1, depth};
        return obstacle;
    }
    static Vector3 At(const Unit& unit) { return unit.GetObject().Position(); }
    // To the end of its movement; it never jumps.
    static Track Follow(Unit& unit) {
        // The starting point goes in before any frame, so back() and the division in ShareOn are
        // valid even for a unit that never sets off.
        Track track{At(unit)};
        // The cap of 3000 points is about 150 seconds of game time. A unit that never finishes
        // then fails the check below instead of hanging the run.
        while (unit.IsMoveRoutineActive() && track.size() < 3000) {
            Frames(1, Step);
            EXPECT_LE(glm::distance(track.back(), At(unit)), unit.Speed * Step * 1.01);
            track.push_back(At(unit));
        }
        EXPECT_FALSE(unit.IsMoveRoutineActive());
        return track;
    }
    static Track Walk(Unit& unit, Vector3 to) { return unit.Move(to), Follow(unit); }
    // Counts samples, not distance: standing still on a tile adds to its share. Each point has to
    // lie on the map, since the node is used without a check.
    static float ShareOn(const Track& track, Node::Tag tag) {
        auto isOn = [&](Vector3 point) { return Map::Instance()->NodeAt(point)->Tags() == tag; };
        return float(std::ranges::count_if(track, isOn)) / float(track.size());
    }
    static float Length(const Track& track) {
        float length = 0;
        for (size_t i = 1; i < track.size(); ++i) length += glm::distance(track[i - 1], track[i]);
        return length;
    }
    // A rectangle is a corner in x and z followed by its size: {-22, -18, 4, 1} spans x from -22
    // to -18 and z from -18 to -17.
    static bool Enters(const Track& track, Rect ground) {
        return std::ranges::any_of(track, [&](Vector3 point) { return ground.Contains({point.x, point.z}); });
    }

    static constexpr double Step = 0.05;
    // Lies halfway on the straight line from (-13, -4) to (-13, 12) that several tests ask for.
    static constexpr Vector3 Pond{-13, 0, 4};
};

using SlowNavigation = Navigation;
using Roaming = GameTest;

}

// The coordinates are variadic because their commas split them into separate macro arguments; they
// are joined again for the Vector3.
#define EXPECT_AT(point, ...) EXPECT_LT(glm::distance(point, Vector3(__VA_ARGS__)), 0.15) << point.x << " " << point.z

TEST_F(Navigation, GoesAroundThePondAndStraightOverOpenGrass) {
    TownUnit& unit = Person({-13, 0, -4});
    Track track = Walk(unit, {-13, 0, 12});
    EXPECT_AT(track.back(), -13, 0, 12);
    EXPECT_EQ(ShareOn(track, Node::Tag::Blocked), 0);
    // The straight line through the pond would be 16 long, so the way around may add up to 6.
    EXPECT_LT(Length(track), 22);
    // From (-13, 12) to (-28, 20) is 15 by 8, which is exactly 17; the limit leaves 0.2 for any
    // bend.
    EXPECT_LT(Length(Walk(unit, {-28, 0, 20})), 17.2);
}

TEST_F(Navigation, PeopleTakeTheStreetWhereAnimalsCutAcross) {
    Highway::Instance()->Init(Highway::Instance()->InitPoints);
    RoadBase::RefreshAll();
    // Both kinds get the same trip, so a difference in the share of grass comes from the walker
    // and not from the route.
    const Vector3 from{-0.5f, 0, 8}, to{14, 0, -5.5f};
    auto onGrass = [&](Unit& unit) { return ShareOn(Walk(unit, to), Node::Tag::Normal); };
    EXPECT_LT(onGrass(Person(from)), 0.1);
    auto& animal = *Instantiate(*Templates::Find("characters/Animal"), from).GetComponent<Unit>();
    EXPECT_GT(onGrass(animal), 0.7);
}

TEST_F(Navigation, ANewFootpathIsTakenInPlaceOfTheGrass) {
    TownUnit& unit = Person({-28, 0, -20});
    // The control walk: without a path the straight line along z = -20 stays clear of the strip
    // that is checked again below.
    EXPECT_FALSE(Enters(Walk(unit, {-12, 0, -20}), {-22, -18, 4, 1}));
    Path& footpath = *Path::Instance();
    std::vector<Vector2> points;
    // Gives 16 points one apart, from x = -27.5 to -12.5, along the middle of the checked strip.
    for (float x = -27.5f; x < -12; ++x) points.push_back(RoadPoint(Vector3(x, 0, -17.5f), footpath).Point);
    footpath.Init(points);
    RoadBase::RefreshAll();
    EXPECT_TRUE(Enters(Walk(unit, {-28, 0, -20}), {-22, -18, 4, 1}));
}

TEST_F(Navigation, ACollectorsChangeIsBuiltIn) {
    auto& footpath = SceneObject::Create("path").AddComponent<Footpath>();
    TownUnit& unit = Person({-28, 0, -20});
    EXPECT_FALSE(Enters(Walk(unit, {-12, 0, -20}), {-22, -18, 4, 1}));
    footpath.piece = {{{-20, 0, -17.5f}, {16, 0, 1}}, 3};
    // The piece is a plain field, so assigning it tells nobody; this call is what announces the
    // change.
    footpath.CallModified();
    EXPECT_TRUE(Enters(Walk(unit, {-28, 0, -20}), {-22, -18, 4, 1}));
}

TEST_F(Navigation, AnObstacleCutsOnlyItsTilesAndOnlyWhileItIsEnabled) {
    TownUnit& unit = Person({-28, 0, -20});
    unit.Move(Vector3(-12, 0, -20));
    RunFor(2);
    // Counted before the obstacle exists, so the limit of 12 further down covers the tiles built
    // for its first place as well as for its second.
    int tiles = WalkSurface::For(0)->TilesBuilt();
    WalkObstacle& obstacle = Obstacle({-20, 0, -10}, 2, 4);
    Frames();
    // Puts it across the line the unit is already walking, so the route has to change on the way.
    obstacle.GetObject().SetPosition({-20, 0, -20});
    Track track = Follow(unit);
    EXPECT_AT(track.back(), -12, 0, -20);
    EXPECT_FALSE(Enters(track, {-21, -22, 2, 4}));
    EXPECT_LE(WalkSurface::For(0)->TilesBuilt() - tiles, 12);

    obstacle.SetEnabled(false);
    // The straight way is 16 long; with 0.1 to spare, a disabled obstacle may not cause any
    // detour.
    EXPECT_LT(Length(Walk(unit, {-28, 0, -20})), 16.1);

    // One that comes down on it is left by the nearest side.
    unit.Move(Vector3(-12, 0, -20));
    // The footprint begins at x = -21, so at -20.5 the unit already stands inside it when it is
    // enabled again.
    RunUntil([&] { return At(unit).x > -20.5f; });
    obstacle.SetEnabled(true);
    EXPECT_AT(Follow(unit).back(), -12, 0, -20);
}

TEST_F(Navigation, WhatCannotBeReachedEndsTheLegAtTheNearestPoint) {
    Obstacle({-20, 0, -20}, 4, 4);
    // A wall that cuts the south-east corner off.
    Obstacle({20, 0, -25}, 1, 10);
    Obstacle({25, 0, -20}, 11, 1);
    Frames();
    // The target lies inside the obstacle, 1 from its side at z = -18. The unit stops 0.25 outside
    // that side, at -17.75.
    EXPECT_AT(Walk(Person({-25, 0, -20}), {-20, 0, -19}).back(), -20, 0, -17.75f);
    // The long wall ends at z = -19.5, and the same 0.25 gives -19.25. The way over the other wall
    // would end farther from the target.
    EXPECT_AT(Walk(Person({15, 0, -28}), {27, 0, -23}).back(), 27, 0, -19.25f);
    EXPECT_AT(Walk(Person({-25, 0, -25}), {-35, 0, -25}).back(), -29.75f, 0, -25);
}

TEST_F(Navigation, ItWalksStraightOffTheSurfaceWithoutItAndWhenToldTo) {
    // Setting a person down off the surface already moves it to the surface's edge, before any
    // walk.
    EXPECT_AT(At(Person({-13, 0, -0.5f})), -13, 0, -1.25f);
    // The order matters: the third reason switches the surface off and nothing switches it on
    // again, which is the condition the empty fourth one tests.
    const std::function<void(TownUnit&)> reasons[] = {
        [](TownUnit& unit) { unit.GetObject().SetPosition(Pond); },
        [](TownUnit& unit) { unit.MoveAroundWithNavigator = false; },
        [](TownUnit& unit) { unit.CallTimeout([] { WalkSurface::For(0)->SetEnabled(false); }, 0.5f); },
        [](TownUnit&) {},  // there is none any more
    };
    for (const auto& reason : reasons) {
        TownUnit& unit = Person({-13, 0, -4});
        reason(unit);
        Track track = Walk(unit, {-13, 0, 12});
        EXPECT_GT(ShareOn(track, Node::Tag::Blocked), 0.5);
        EXPECT_GT(track.back().z, 11.7);
        // The next round starts from the same point, so this unit has to be gone by then.
        DestroyNow(&unit.GetObject());
    }
}

TEST_F(Navigation, TheAgentWaitsForAPausedUnitAndNeverMovesItsObject) {
    TownUnit& unit = Person({-13, 0, -4});
    unit.Move(Vector3(-13, 0, 12));
    RunFor(1);
    unit.Pause(30);
    Track track = Follow(unit);
    EXPECT_AT(track.back(), -13, 0, 12);
    EXPECT_EQ(ShareOn(track, Node::Tag::Blocked), 0);

    auto& agent = *unit.GetComponent<WalkAgent>();
    // Gives the agent a destination of its own, without a Move of the unit. The agent's position
    // then runs ahead while the object must stay exactly where it was.
    ASSERT_TRUE(agent.Warp(At(unit)) && agent.SetDestination({-20, 0, 12}));
    RunFor(2);
    EXPECT_LT(agent.NextPosition().x, -14);
    EXPECT_EQ(At(unit), track.back());
}

TEST_F(Navigation, TwoPassEachOtherUnlessTheirAvoidanceIsOff) {
    for (bool avoids : {true, false}) {
        // The two rounds use rows 5 apart, so the pair left standing by the first is out of the
        // way of the second.
        float z = avoids ? -20 : -25, nearest = INFINITY;
        TownUnit &one = Person({-26, 0, z}), &other = Person({-18, 0, z});
        for (TownUnit* unit : {&one, &other}) unit->SetLocalAvoidaneDisabled(!avoids);
        one.Move(At(other));
        other.Move(At(one));
        // The condition also does the measuring: each time it is asked it keeps the smallest
        // distance so far.
        EXPECT_TRUE(RunUntil(
            [&] {
                nearest = std::min(nearest, glm::distance(At(one), At(other)));
                return !one.IsMoving() && !other.IsMoving();
            },
            12));
        EXPECT_EQ(nearest > 0.4f, avoids) << nearest;
    }
}

TEST_F(Navigation, ACrowdGetsThroughAGapAndToOnePoint) {
    Obstacle({-20, 0, -25.5f}, 4, 9);
    // The two obstacles leave a gap from z = -21 to -20, and the person placed next stands idle in
    // the middle of it.
    Obstacle({-20, 0, -15}, 4, 10);
    Person({-20, 0, -20.5f});
    std::vector<TownUnit*> crowd;
    for (int i = 0; i < 8; ++i) {
        // Odd numbers start in the west and even ones in the east, four on each side in rows from
        // z = -22 to -19. Each four share one target point.
        crowd.push_back(&Person({i % 2 ? -24 : -16, 0, -22 + i / 2}));
        crowd.back()->Move(Vector3(i % 2 ? -16 : -24, 0, -20));
    }
    EXPECT_TRUE(RunUntil([&] { return std::ranges::none_of(crowd, &Unit::IsMoving); }, 30));
    for (int i = 0; i < 8; ++i) EXPECT_AT(At(*crowd[i]), i % 2 ? -16 : -24, 0, -20);
}

TEST_F(Roaming, KeepsToTheGivenAreaOrToOpenOnesAndStopsWhereThereAreNone) {
    StartGame();
    RunFor(3);
    auto& unit = *Templates::Instantiate("characters/Animal")->GetComponent<Unit>();
    // The high speed and the missing waits fit several goals into the ten seconds that are run.
    unit.Speed = 50;
    unit.WaitMin = unit.WaitMax = 0;
    struct Goals : Object {
        void Note(Unit&, Vector3 goal) { areas.insert(AreaManager::AreaGet(goal)), ++count; }
        std::set<int> areas;
        int count = 0;
    };
    for (int index : {9, -1}) {
        Goals goals;
        unit.OnStartEvent.Add<&Goals::Note>(&goals);
        ASSERT_TRUE(unit.MoveAround(AreaManager::GetArea(index)));
        Frames(100, 0.1);
        EXPECT_GT(goals.count, 3);
        // Index 9 must yield area 9 alone; -1, which names no area, must yield area 0 alone.
        EXPECT_EQ(goals.areas, std::set{std::max(index, 0)});
    }
    DestroyNow(AreaManager::Instance());
    // Without areas the request is still accepted, but the routine ends by itself within two
    // frames.
    ASSERT_TRUE(unit.MoveAroundGlobal(nullptr));
    Frames(2);
    EXPECT_FALSE(unit.IsMoveRoutineActive());
}

TEST_F(Navigation, CostsWithoutAnAgentAreAnError) {
    Build(R"({ "parts": ["NavMeshAgentCosts"] })");
    Frames();
    EXPECT_TRUE(TookOneError("agent was not found"));
}

TEST_F(SlowNavigation, FortyWalkForAnHourBetweenBuildings) {
    struct Legs : Object {
        void Count() { ++count; }
        int count = 0;
    } legs[40];
    for (int i = 0; i < 80; ++i)
        Obstacle(Vector3(Random::Range(-28, 28), 0, Random::Range(-28, 22)), float(2 * Random::Range(1, 3)), 2);
    for (Legs& counter : legs) {
        TownUnit& unit = Person({-0.5f, 0, Random::Range(-20.f, 20.f)});
        unit.OnStop.Add<&Legs::Count>(&counter);
        // The rectangle is 40 by 40 around the origin, so goals lie between -20 and 20 on both
        // axes.
        unit.MoveAround({}, {40, 40}, false);
    }
    // Until each has played every animation once.
    Frames(9000, 0.1);
    for (int tenMinutes = 0; tenMinutes < 6; ++tenMinutes) {
        // Counting anew for each ten minutes shows a unit that gets stuck late, which a total over
        // the hour would hide.
        for (Legs& counter : legs) counter.count = 0;
        EXPECT_EQ(AllocationsIn([] { Frames(6000, 0.1); }), 0u);
        for (Legs& counter : legs) EXPECT_GT(counter.count, 8);
    }
    EXPECT_EQ(TownUnit::Units.size(), 40u);
}
