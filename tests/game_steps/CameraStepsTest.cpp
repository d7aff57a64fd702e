/*
 * Flies the world camera by script steps and compares where it looks, how it zooms and how long a
 * step lasts. The fixture builds the step texts and measures durations on the game clock. A step
 * either ends at once or waits for its movement, so tests look both at the script's end and at the
 * camera's place some time later. LookAt puts the camera back before most flights, since it
 * otherwise starts where the last one left it.
 */
#include "ScriptTest.h"
#include "engine/system/Clock.h"

namespace {

class CameraSteps : public ScriptTest {
protected:
    static GameCamera& View() { return *GameCamera::Instance(); }
    static std::string Move(std::string members = "") {
        return R"("tutorialActionCameraMove": { "WaitForAnimation": true, )" + members + "}";
    }
    // The shift counts from where the camera stands when the text is made, so the place in it is
    // fixed from then on.
    static std::string MoveAt(Vector3 shift, std::string members) {
        Vector3 place = View().GetObject().Position() + shift;
        return Format(R"("tutorialActionCameraMoveAt": { "CameraTransformPosition": [{0}, {1}, {2}], {3} })", place.x,
                      place.y, place.z, members);
    }
    static float Missed(Vector3 point) { return glm::distance(GameCamera::PointCamera(), point); }
    static Vector3 Raised(const EntityBase& entity) {
        return entity.Position() + GameCamera::PointHeightOffset(&entity);
    }
    double SecondsToEnd() const {
        const double begun = Clock::Now();
        EXPECT_TRUE(RunUntil([&] { return !script->IsPlaying(); }));
        return Clock::Now() - begun;
    }
};

TEST_F(CameraSteps, AMoveWidensFirstAndNarrowsLast) {
    const float normal = View().DefaultZoom(), flight = View().ShowDurationDefault();
    struct Case {
        float from, seconds;
        bool zoomsAtOnce, fliesAtOnce;
    };
    // A zoom of 0 is the closest. Starting there, the camera takes 0.5 s to widen before it flies;
    // starting at 0.8 it flies first and takes 1 s more to narrow. A difference of 0.02 adds no
    // time in either direction.
    for (Case each : {Case{normal - 0.02f, flight, true, true},
                      {normal + 0.02f, flight, false, true},
                      {0, 0.5f + flight, true, false},
                      {0.8f, flight + 1, false, true}}) {
        SCOPED_TRACE(each.from);
        WorldTouches::LookAt({20, 0, -20});
        View().Zoom(each.from, true);
        Run({Kiosk, Move()});
        EXPECT_EQ(View().ZoomTarget() == normal, each.zoomsAtOnce);
        EXPECT_EQ(View().IsShowing(), each.fliesAtOnce);
        EXPECT_NEAR(SecondsToEnd(), each.seconds, 0.05) << "It doesn't wait for the end of a long flight";
        EXPECT_NEAR(View().GetZoom(), normal, 0.005);
    }

    ASSERT_TRUE(View().IsShowing());
    View().Zoom(normal, true);
    EXPECT_FALSE(Run({Huts, Move()}).IsPlaying()) << "It takes the interrupted flight's arrival for its own";
    Run({R"("tutorialActionCameraZoom": { "Zoom": "Far" })"});
    EXPECT_TRUE(!script->IsPlaying() && View().ZoomTarget() == 1 && View().GetZoom() < 1);
}

TEST_F(CameraSteps, AMoveGoesToTheFirstTargetToAllOrToAnObjectOfTheWorld) {
    SceneObject& post = Build(R"({ "position": [3, 0, -5] })");
    struct Case {
        const char* members;
        TargetList entities;
        UITargetList objects;
        Vector3 goal;
        size_t followed = 0;
    };
    // The first existing entity goes before the objects, and ShowAll or Follow aim at the mean of
    // all entities. Objects count when no entity exists. A widget in first place is no goal in the
    // world, so the camera stays at the origin where LookAt put it.
    const Case cases[] = {{"", {nullptr, a, b}, {&post}, Raised(*a)},
                          {R"("ShowAll": true)", {a, b, c}, {}, (Raised(*a) + Raised(*b) + Raised(*c)) / 3.f},
                          {R"("Follow": true)", {c}, {}, Raised(*c), 1},
                          {R"("Follow": true)", {a, b}, {}, (Raised(*a) + Raised(*b)) / 2.f, 2},
                          {"", {nullptr}, {nullptr, &post}, post.Position()},
                          {R"("Follow": true)", {}, {&post}, post.Position(), 1},
                          {"", {}, {&WidgetAt("knob"), &post}, {}}};
    for (const Case& each : cases) {
        SCOPED_TRACE(&each - cases);
        WorldTouches::LookAt({});
        // The pause in front gives time to set the targets before the move begins and reads them.
        Run({Pause, R"("tutorialActionCameraMove": {)" + std::string(each.members) + "}"});
        script->Targets() = each.entities;
        script->UITargets() = each.objects;
        GoOn();
        EXPECT_FALSE(script->IsPlaying());
        RunFor(2);
        EXPECT_LT(Missed(each.goal), 0.1f);
        EXPECT_EQ(View().CurrentShowTargets().size(), each.followed);
    }
}

TEST_F(CameraSteps, ARoutineOfAnEarlierTurnCompletesNoLaterOne) {
    for (const std::string& step :
         {Move(), MoveAt({5, 0, 0}, R"("Duration": 0.9)"),
          std::string(R"("tutorialActionCameraPath": { "path": [{ "Time": 0.9 }, { "Time": 0 }] })")}) {
        SCOPED_TRACE(step);
        Run({Pause, step});
        GoOn();
        RunFor(0.3);
        // Going back to the pause abandons the movement after 0.3 s. Its routine runs out within
        // the next second and must not complete the step that is no longer playing.
        script->StateChange(&StepAt(0));
        RunFor(1);
        EXPECT_FALSE(StepAt(1).IsComplete());
        GoOn();
        RunFor(0.3);
        // Restarted after 0.3 s of a 0.9 s movement, the step must last its full time again. The
        // old routine would end it after 0.6 s, which the limit of 0.65 rules out.
        script->StateChange(&StepAt(1));
        EXPECT_GT(SecondsToEnd(), 0.65);
        WorldTouches::LookAt({});
    }
}

TEST_F(CameraSteps, TheMoverArrivesWhateverItsDurationAndBeyondTheBorders) {
    struct Case {
        float east, duration, frames;
    };
    // Durations of 0 and below end within two frames instead of never. A goal 500 to the east lies
    // past the border: the camera can't reach it, yet the step ends after about its second.
    for (Case each : {Case{10, 0, 2}, {10, -1, 2}, {10, 1, 58}, {500, 1, 61}}) {
        WorldTouches::LookAt({});
        Run({MoveAt({each.east, 0, 0}, Format(R"("Duration": {0})", each.duration))});
        EXPECT_NEAR(SecondsToEnd() / FrameTime, each.frames, each.duration > 0 ? 1.1 : 0.1);
        EXPECT_EQ(Missed({each.east, 0, 0}) < 0.01f, each.east < 30);
    }
    WorldTouches::LookAt({});
    // With TransformCamera off the position is the point to look at. Reaching it also shows that
    // the move has freed the camera from following a.
    View().Follow(a->ViewGameObject());
    Run({R"("tutorialActionCameraMoveAt": { "CameraTransformPosition": [2, 0, 3], "TransformCamera": false })"});
    EXPECT_FALSE(script->IsPlaying());
    RunFor(1);
    EXPECT_LT(Missed({2, 0, 3}), 0.1f);
}

TEST_F(CameraSteps, APathTakesTheSumOfItsTimesAndItsSectionsEqualShares) {
    auto fly = [&](std::string points) {
        return Run({R"("tutorialActionCameraPath": { "path": [)" + points + "] }"}).IsPlaying();
    };
    // A point without a Time counts 1, so the flight lasts 3 + 1 + 1 = 5 s. Its two sections take
    // 2.5 s each, whatever the single times are, and the middle point is reached at half time.
    fly(R"({ "Position": [-8, 0, 0], "Time": 3 }, { "Position": [0, 0, 6] }, { "Position": [8, 0, 0] })");
    RunFor(2.5);
    EXPECT_LT(Missed({0, 0, 6}), 0.1f);
    EXPECT_NEAR(SecondsToEnd(), 2.5, 0.05);

    // The times add up to 0, so the path goes straight to its last point.
    fly(R"({ "Time": 1 }, { "Position": [-4, 0, 4], "Time": -1 })");
    EXPECT_LT(SecondsToEnd(), 0.02);
    EXPECT_LT(Missed({-4, 0, 4}), 0.01f);
    // The empty path is flown only if the first call returns false, as it should. The camera must
    // then still be at [1, 0, 2], because a path without points moves nothing.
    EXPECT_FALSE(fly(R"({ "Position": [1, 0, 2] })") || fly(""));
    EXPECT_LT(Missed({1, 0, 2}), 0.01f);
}

}
