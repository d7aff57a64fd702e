/*
 * Checks how a unit moves along points, curves and waypoint graphs, how it pauses, and how its
 * appearance follows. A listener turns the unit's start and stop events into a short string, so
 * that a whole course of events can be compared at once, and it may interfere at a chosen mark to
 * test calls made from inside an event. The fixture builds units with a fixed wait of one second,
 * which makes the times in the tests predictable. Appearances are also tested alone, by calling
 * their move and stop methods directly.
 */
#include "engine/anim/Animator.h"
#include "presentation/behaviours/BezierPath.h"
#include "presentation/effects/Effects.h"
#include "support/GameTest.h"
#include "town/units/TownUnit.h"
#include "town/units/UnitAppearance2DCar.h"
#include "town/units/UnitPathMono.h"

using testing::ElementsAre;

namespace {

// Writes down what a unit announces, and may answer one of the announcements.
struct Listener : Object {
    // The subscriptions last beyond one event, as stories with several marks show. The goals are
    // not cleared here; a test that reuses the unit does that itself.
    void Follow(Unit& unit) {
        story.clear();
        unit.OnStartEvent.AddOnce<&Listener::Started>(this);
        unit.OnStop.AddOnce<&Listener::Stopped>(this);
    }
    void Started(Unit& unit, Vector3 destination) { goals.push_back(destination), Hear('>', unit); }
    void Stopped(Unit& unit) { Hear('.', unit); }
    // The mark is added before the answer runs, so marks caused by the answer come after it. The
    // length equals answerAt once in a story, so the answer does not call itself again.
    void Hear(char what, Unit& unit) {
        story += what;
        if (story.size() == answerAt) answer(unit);
    }
    // Any other effect leaves a question mark, which makes the comparison of the story fail.
    void Dust(Vector3, std::string_view name) { story += name == "DustSmall" ? '*' : '?'; }

    std::string story;
    std::vector<Vector3> goals;
    // Zero means no answer, because the story holds at least one mark when it is compared.
    size_t answerAt = 0;
    std::function<void(Unit&)> answer;
};

class BlockedUnit : public Unit {
public:
    std::optional<float> DoLocalAvoidance(const UnitList*) override { return 1; }
};

class Walking : public GameTest {
protected:
    // The extra members are set in after a comma, so they are given without one of their own.
    Unit& Walker(std::string_view members = "") {
        auto& unit = Build<Unit>(Format(R"({ "unit": { "WaitMin": 1, "WaitMax": 1, {0} } })", members));
        heard.Follow(unit);
        return unit;
    }
    Unit& Person() { return Build<Unit>(R"({ "use": "characters/Person" })"); }
    // Waypoints a, b and c in a row along x, 4 apart.
    UnitPath& Graph(std::string_view ways, std::string_view membersOfB = "") {
        // Waypoint c is 4 by 1 and turned by 90 degrees, which matters where a test asks what
        // overlaps it.
        SceneObject& root = Build(Format(R"({ "unitPathMono": { "Path": { "WalkPath": [{0}] } }, "children": [
            { "name": "a", "unitPathPosition": { "Wait": [1, 1] } },
            { "name": "b", "position": [4, 0, 0], "unitPathPosition": { "Wait": [1, 1], {1} } },
            { "name": "c", "position": [8, 0, 0], "rotation": [0, 90, 0], "unitPathPosition": { "Size": [4, 1] } } ] })",
                                         ways, membersOfB));
        // A further call points a, b and c at the new graph, so expectations after it concern that
        // one.
        std::tie(a, b, c) = std::tuple(WaypointOf(root, "a"), WaypointOf(root, "b"), WaypointOf(root, "c"));
        return root.GetComponent<UnitPathMono>()->Path;
    }
    // Ends with a comma, so that several ways can simply be added together.
    static std::string Way(char start, char end, std::string_view type = "Normal") {
        return Format(R"({ "Start": "#{0}", "End": "#{1}", "Type": "{2}" },)", std::string{start}, std::string{end},
                      type);
    }
    static UnitPathPosition* WaypointOf(SceneObject& root, std::string_view name) {
        return root.FindChild(name)->GetComponent<UnitPathPosition>();
    }
    static Vector3 At(const Unit& unit) { return unit.GetObject().Position(); }
    // Watches the routine and not IsMoving, which is also false in the pause between two legs. The
    // result is false when the time runs out first.
    static bool Ends(Unit& unit, double seconds = 30) {
        return RunUntil([&] { return !unit.IsMoveRoutineActive(); }, seconds);
    }

    Listener heard;
    UnitPathPosition *a, *b, *c;
};

}

TEST_F(Walking, LegsHavePausesBetweenThemAndTheLastArrivalIsAnnouncedTwice) {
    Unit& unit = Walker(R"("Speed": 2)");
    std::vector<Vector3> points{{2, 0, 0}, {2, 0, 2}, {4, 0, 2}};
    ASSERT_TRUE(unit.Move(points));
    EXPECT_TRUE(unit.IsMoving() && heard.story.empty());
    // At speed 2 the first leg of 2 takes about a second, so this lands in the pause of one second
    // after it.
    RunFor(1.5);
    EXPECT_EQ(heard.story, ">.");
    EXPECT_TRUE(unit.IsMoveRoutineActive() && !unit.IsMoving());
    // An arrival counts a little before the goal: the unit halts about 0.18 short of x = 2,
    // although the announced goal is the exact point.
    EXPECT_NEAR(At(unit).x, 1.82, 0.03);

    RunFor(1);
    // Now the second leg is under way, so this pause interrupts a walk and not a wait. The unit
    // may not move at all for nearly all of its 2 seconds.
    unit.Pause(2);
    Vector3 held = At(unit);
    RunFor(1.9);
    EXPECT_EQ(At(unit), held);
    EXPECT_TRUE(Ends(unit));
    EXPECT_EQ(heard.story, ">.>.>..");
    EXPECT_EQ(heard.goals, points);
}

TEST_F(Walking, ListenersMayStopRedirectHideAndDestroyIt) {
    const Vector3 first{2, 0, 0}, second{4, 0, 0}, other{0, 0, 9};
    auto stop = [](Unit& unit) { unit.Stop(); };
    auto redirect = [&](Unit& unit) { unit.Move(other); };
    auto hide = [](Unit& unit) { unit.GetObject().SetActive(false); };
    auto destroy = [](Unit& unit) { DestroyNow(&unit.GetObject()); };
    // The number is the mark that gets the answer. Undisturbed, the story is ">.>..", so 1 is the
    // first start, 2 the first arrival, and 4 and 5 are the two dots of the last arrival. A
    // redirect at mark 1 first ends the running leg with a dot, then starts the new one and
    // arrives with two: ">.>..". At mark 4 a redirect has no effect and the unit ends at the
    // second point; at mark 5 it is followed. A case without an end is one where the unit is
    // destroyed.
    const struct {
        size_t at;
        std::function<void(Unit&)> answer;
        std::string story;
        std::optional<Vector3> end;
    } cases[] = {
        {1, stop, ">.", Vector3()},       {1, redirect, ">.>..", other},
        {1, hide, ">.", Vector3()},       {1, destroy, ">."},
        {2, stop, ">.", first},           {2, redirect, ">.>..", other},
        {2, hide, ">.", first},           {2, destroy, ">."},
        {4, stop, ">.>.", second},        {4, redirect, ">.>..", second},
        {5, redirect, ">.>..>..", other},
    };
    for (const auto& [at, answer, story, end] : cases) {
        SCOPED_TRACE(Format("{0} {1}", at, story));
        // A Ref and not a plain reference, because the answer may destroy the unit. Those cases
        // leave the loop before it is used again.
        Ref<Unit> unit = &Walker(R"("Speed": 5)");
        heard.answerAt = at;
        heard.answer = answer;
        unit->Move(std::vector{first, second});
        RunFor(6);
        EXPECT_EQ(heard.story, story);
        if (!end) continue;
        EXPECT_LT(glm::distance(At(*unit), *end), 0.25);
        EXPECT_FALSE(unit->IsMoving() || unit->IsMoveRoutineActive());
    }
}

TEST_F(Walking, ARefusedRequestStillStopsItAndHidingKeepsAPause) {
    Unit& unit = Walker();
    auto& noNodes = Build<BezierPath>(R"({ "parts": ["BezierPath"] })");
    // The last request hides the unit and so has to stay last; the object is shown again after the
    // loop.
    const std::function<bool()> refused[] = {
        [&] { return unit.Move(std::vector<Vector3>()); },
        [&] { return unit.Move(Unit::DestinationSource()); },
        [&] { return unit.Move(noNodes); },
        [&] { return unit.Pause(1), unit.GetObject().SetActive(false), unit.Move(Vector3(1)); },
    };
    for (const auto& request : refused) {
        // No frame runs between this and the request, so the start is never heard. The stop is
        // announced all the same, which is why the story is a lone dot.
        unit.Move(Vector3(9, 0, 0));
        heard.story.clear();
        EXPECT_FALSE(request());
        EXPECT_EQ(heard.story, ".");
        EXPECT_FALSE(unit.IsMoveRoutineActive());
    }
    unit.GetObject().SetActive(true);
    // Two seconds outlast the pause of one that was set before hiding, and still the unit counts
    // as paused.
    RunFor(2);
    EXPECT_TRUE(unit.IsPaused());
}

TEST_F(Walking, WandersInsideARectangle) {
    Unit& unit = Walker(R"("Speed": 20)");
    Graph("");
    // Being a child of b, which stands at x = 4, tells local from global coordinates in the cases
    // below.
    unit.GetObject().SetParent(&b->GetObject());
    const std::pair<std::function<void()>, Rect> cases[] = {
        {[&] {
             unit.MoveAround({10, 0, 0}, {2, 6}, false);
         },
         {9, -3, 2, 6}},
        {[&] {
             // Here the rectangle's middle comes out at x = 6, which is the given 10 less the 4 of
             // the parent; the plain call above keeps it at 10.
             unit.MoveAroundGlobal({10, 0, 0}, {2, 6});
         },
         {5, -3, 2, 6}},
        {[&] { unit.MoveAround(nullptr, c); }, {6, -0.5f, 4, 1}},
        {[&] { unit.GetObject().SetPosition({}), unit.MoveAround(nullptr, nullptr); }, {-0.5f, -0.5f, 1, 1}},
    };
    for (const auto& [start, inside] : cases) {
        start();
        // Clears the goals of the case before; those of this one come once frames run.
        heard.goals.clear();
        RunFor(12);
        EXPECT_GT(heard.goals.size(), 7u);
        for (Vector3 goal : heard.goals) EXPECT_TRUE(inside.Contains({goal.x, goal.z})) << goal.x << " " << goal.z;
    }
}

TEST_F(Walking, ACurveIsQuickerInTheAirAndOneWithoutLengthEndsAtOnce) {
    Effects::OnEffectRequested.Add<&Listener::Dust>(&heard);
    // The stories hold no start mark, since a walk along a curve announces its end alone. The
    // middle point at height 1.5 lifts the second curve off the ground, which brings two puffs of
    // dust and a shorter time.
    const struct {
        std::string middle, last, story;
        double seconds;
        float x;
    } cases[] = {
        {"[3, 0, 0]", "[5, 0, 0]", ".", 4, 5},
        {"[3, 1.5, 0]", "[5, 0, 0]", "**.", 2.7, 5},
        {"[1, 0, 0]", "[1, 0, 0]", ".", 0.05, 1},
    };
    for (const auto& [middle, last, story, seconds, x] : cases) {
        auto& path = Build<BezierPath>(Format(R"({ "parts": ["BezierPath"], "children": [
            { "name": "a", "position": [1, 0, 0] }, { "name": "b", "position": {0} }, { "name": "c", "position": {1} } ] })",
                                              middle, last));
        Unit& unit = Walker();
        ASSERT_TRUE(unit.Move(path));
        // Together with the next line this brackets the duration: for 4 seconds the walk must
        // still run after 3.8 and be over by 4.2. The curve without length skips the lower bound.
        EXPECT_FALSE(seconds > 1 && Ends(unit, seconds - 0.2));
        EXPECT_TRUE(Ends(unit, 0.4));
        EXPECT_EQ(heard.story, story);
        EXPECT_NEAR(At(unit).x, x, 0.06);
    }
}

TEST_F(Walking, EachKindOfTransitionOffersItsOwnWays) {
    using Waypoints = UnitPath::Waypoints;
    UnitPath* graph = &Graph(Way('a', 'b') + Way('b', 'c', "OneWay") + Way('b', 'a'));
    // A Normal way can be used from both ends and may lead straight back. Each entry counts by
    // itself, so a appears twice.
    EXPECT_EQ(graph->GetConnections(b, a), (Waypoints{a, c, a}));
    EXPECT_EQ(graph->GetNext(c, b), nullptr);
    EXPECT_EQ(graph->GetNext(nullptr, c), a);
    a->Users = 1;
    // With a user on a, the free c has to win. Ten draws make a pick of a by chance show up.
    for (int i = 0; i < 10; ++i) EXPECT_EQ(graph->GetNext(b, nullptr), c);
    EXPECT_EQ(graph->GetLeastUsers(), (Waypoints{b, c}));

    graph = &Graph(Way('a', 'b', "MoveAlong") + Way('b', 'c', "MoveAlong") + Way('c', 'b'));
    EXPECT_EQ(graph->GetConnections(b, a), Waypoints{c});
    EXPECT_EQ(graph->GetConnections(b, c), (Waypoints{a, c}));
    // The one way that touches a is MoveAlong and leads to b, where the unit came from, so nothing
    // is left.
    EXPECT_EQ(graph->GetConnections(a, b), Waypoints{});

    // The height of 30 does not matter; the test is made on the ground plane.
    EXPECT_EQ(graph->GetOverlapping({4.5f, 30, -0.5f}), b);
    // Turned by 90 degrees, c reaches 2 along z and 0.5 along x, so 1.9 along z is inside and 1
    // along x, tested next, is outside.
    EXPECT_EQ(graph->GetOverlapping({8, 0, 1.9f}), c);
    EXPECT_EQ(graph->GetOverlapping({9, 0, 0}), nullptr);
    // The point is 2 away from both b and c, and the tie goes to b.
    EXPECT_EQ(graph->GetNearest({6, 0, 0}), b);
    // An empty graph hands back the waypoint that was passed as the previous one.
    EXPECT_EQ(UnitPath().GetNext(nullptr, c), c);
}

TEST_F(Walking, OnAGraphItCountsAsAUserPlaysTheWaypointsStateAndEndsWhereNoWayLeadsOn) {
    UnitPath& graph = Graph(Way('a', 'b', "OneWay") + Way('b', 'c', "OneWay"), R"("StateChance": 99,
        "States": [{ "AnimationName": "Talk", "FlipState": "Left", "DurationOffset": 3 }])");
    Unit& unit = Person();
    heard.Follow(unit);
    auto users = [&] { return std::array{a->Users, b->Users, c->Users}; };
    unit.MoveAround(&graph, nullptr);
    ASSERT_TRUE(RunUntil([&] { return heard.story == ">.>"; }));
    RunFor(1);
    // The count belongs to the waypoint the unit is heading for, not to the one it has left.
    EXPECT_THAT(users(), ElementsAre(0, 1, 0));
    EXPECT_TRUE(unit.Appearance()->Reverted());

    ASSERT_TRUE(RunUntil([&] { return heard.story == ">.>."; }));
    // The unit has just arrived at b, yet c is counted already: the next waypoint is chosen before
    // the stay at b begins.
    EXPECT_THAT(users(), ElementsAre(0, 0, 1));
    EXPECT_TRUE(unit.Appearance()->Animator->CurrentState().IsName("Talk") && !unit.Appearance()->Reverted());
    RunFor(4.1);
    EXPECT_FALSE(unit.IsMoving());
    EXPECT_TRUE(Ends(unit));
    // The last arrival on a graph has one dot, where a list of points ends with two.
    EXPECT_EQ(heard.story, ">.>.>.");
    EXPECT_THAT(users(), ElementsAre(0, 0, 0));

    // A listener that takes it off the graph leaves no count behind.
    heard.answerAt = heard.story.size() + 2;
    heard.answer = [](Unit& stopped) { stopped.Move(Vector3(0, 0, 9)); };
    unit.MoveAround(&graph, b);
    EXPECT_TRUE(Ends(unit));
    EXPECT_THAT(users(), ElementsAre(0, 0, 0));
    EXPECT_GT(At(unit).z, 8);
}

TEST_F(Walking, ALegOnAGraphIsGivenUpInTimeButNotWhilePaused) {
    UnitPath& graph = Graph(Way('a', 'b'), R"("Size": 0)");
    Unit& unit = Walker();
    unit.MoveAround(&graph, b);
    Frames(2);
    // Without speed the unit can never arrive, so nothing but the time limit can end the leg.
    unit.Speed = 0;
    unit.Pause(5);
    // The leg is given up at about 17 seconds. Less the 5 paused, that is a limit of about 12 of
    // its own.
    RunFor(16.8);
    EXPECT_EQ(heard.story, ">");
    RunFor(0.4);
    EXPECT_EQ(heard.story, ">.");
    unit.Stop();

    auto& blocked = SceneObject::Create("blocked").AddComponent<BlockedUnit>();
    blocked.Speed = 0.5f;
    blocked.MoveAround(&graph, b);
    // At speed 0.5 this covers at most 1.1 of the 4 to b, so a unit that stands still now has
    // given up and not arrived.
    RunFor(2.2);
    // It goes on from the waypoint nearest to it, which is a.
    EXPECT_TRUE(!blocked.IsMoving() && blocked.UsedPoint() == b);
}

TEST_F(Walking, APlaceIsTakenByAnEnabledTownUnitNearIt) {
    Unit &unit = Person(), &other = Person();
    other.GetObject().SetPosition({5, 0, 0});
    // The other unit stands at x = 5, so the limit lies between 0.22 and 0.23 from it.
    EXPECT_FALSE(unit.IsPositionFree({5.22f, 0, 0}));
    EXPECT_TRUE(unit.IsPositionFree({5.23f, 0, 0}));
    other.SetEnabled(false);
    EXPECT_TRUE(unit.IsPositionFree({5, 0, 0}));
}

TEST_F(Walking, APauseEndsWithALoopOfTheAnimation) {
    // Without an animator the given time comes back unchanged.
    EXPECT_EQ(Walker().GetRandomWaitTime(3), 3);
    auto& unit = Build<Unit>(R"({ "unit": {}, "animator": { "controller": {
        "states": { "Idle": { "clip": { "loop": true, "length": 2 } } } } } })");
    unit.Appearance()->Animator->Play("Idle", 0, 1.75f);
    // At 1.75 loops of 2 seconds, 3.5 seconds have been played. Three more make 6.5, and the loop
    // that is then running ends at 8, so the wait becomes 4.5.
    EXPECT_FLOAT_EQ(unit.GetRandomWaitTime(3), 4.5f);
}

TEST_F(Walking, TheAppearanceWalksTurnsAndIdlesAlsoAfterItWasHiddenOnTheWay) {
    Unit& unit = Person();
    UnitAppearance& look = *unit.Appearance();
    auto plays = [&](std::string_view state) { return look.Animator->CurrentState().IsName(state); };
    for (float x : {9.f, -9.f}) {
        unit.Move(Vector3(x, 0, 0));
        RunFor(0.5);
        EXPECT_TRUE(plays("Move"));
        EXPECT_EQ(look.Reverted(), x > 0);
        // Hidden and shown in the middle of a walk, the unit must still show the next one
        // properly.
        unit.GetObject().SetActive(false);
        unit.GetObject().SetActive(true);
    }
    unit.Speed = 0;
    unit.Move(Vector3(0, 0, 9));
    RunFor(0.5);
    // The animation speed has a floor of 0.1, so the picture does not freeze when the unit's speed
    // is 0.
    EXPECT_FLOAT_EQ(look.Animator->GetFloat("speed"), 0.1f);
    // A walk along z has no sideways part, and the unit keeps facing the way of the last walk, to
    // the left.
    EXPECT_FALSE(look.Reverted());
    unit.Stop();
    EXPECT_TRUE(plays("Idle1") || plays("Idle2"));

    look.TriggerState("Joy1");
    RoutineHandle waits[] = {look.WaitForAnim(false), look.WaitForAnim(true)};
    RunFor(1.1);
    EXPECT_TRUE(waits[0] && waits[1]);
    RunFor(0.3);
    EXPECT_FALSE(waits[0] || waits[1]);
}

TEST_F(Walking, WithTriggersAWalkThatNeverShowedIsTakenBackAndRandomRestsWhileItWalks) {
    auto& look = Build<UnitAppearance>(R"({
        "unitAppearance2D": { "CallWithTriggers": true, "idleAnimationStates": ["Idle"] },
        "animator": { "controller": { "parameters": { "Move": "trigger", "Idle": "trigger", "random": 0.0 },
            "states": { "stand": null, "go": null },
            "transitions": [{ "to": "stand", "when": "Idle" }, { "to": "go", "when": "Move" }] } } })");
    auto randomChanges = [&] {
        // The value is read before the time runs and compared after it.
        float before = look.Animator->GetFloat("random");
        return RunFor(1.1), look.Animator->GetFloat("random") != before;
    };
    // No frame runs between the two calls, so the Move trigger is still waiting when the stop
    // comes. Left set, it would send the animator to "go" afterwards.
    look.OnMove({}, 1);
    look.OnStop();
    EXPECT_TRUE(randomChanges());
    EXPECT_TRUE(look.Animator->CurrentState().IsName("stand"));
    look.OnMove({}, 1);
    EXPECT_FALSE(randomChanges());
    EXPECT_TRUE(look.Animator->CurrentState().IsName("go"));
}

TEST_F(Walking, ACarShowsTheSideThatItDrivesTo) {
    auto& car = Build<UnitAppearance>(R"({ "unitAppearance2DCar": {}, "animator": { "controller": {
        "states": { "drive_front": null, "drive_back": null, "stand_front": null, "stand_back": null } } } })");
    // The sign of y picks the back or the front picture. The back one faces right and the front
    // one left as drawn, so each is mirrored for the opposite side.
    const std::tuple<Vector3, std::string, bool> cases[] = {{{1, 1, 0}, "back", false},
                                                            {{-1, 1, 0}, "back", true},
                                                            {{-1, -1, 0}, "front", false},
                                                            {{1, -1, 0}, "front", true}};
    for (const auto& [toward, side, mirrored] : cases) {
        car.OnMove(toward, 1);
        EXPECT_TRUE(car.Animator->CurrentState().IsName("drive_" + side));
        EXPECT_EQ(car.Reverted(), mirrored);
        car.OnStop();
        EXPECT_TRUE(car.Animator->CurrentState().IsName("stand_" + side));
    }
}
