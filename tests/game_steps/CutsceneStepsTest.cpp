/*
 * Plays cutscenes with the views of game entities in them, then checks where each entity ends up
 * and that it gets back what was its own. While it plays, a view stands in the place of a stage
 * node and bears that node's name, which is how the tests tell who is still acting. Try starts a
 * play step on its targets, RunFor lets time pass and IsThrough tells whether the script has gone
 * on. The timelines last one second, so 0.5 falls in the middle and 1.1 past the end.
 */
#include "ScriptTest.h"
#include "engine/anim/Animator.h"
#include "engine/anim/Timeline.h"
#include "engine/anim/TimelinePlayer.h"
#include "engine/draw/SortingGroup.h"
#include "engine/scene/Scenes.h"

namespace {

class CutsceneSteps : public ScriptTest {
protected:
    // A mill's sails turn while it is on. The stage moves the one that acts "hero" from x 0 to 4 within a second, and
    // fades the animator of whoever acts "clown" to a state.
    void SetUp() override {
        // The sorting order 3 and the state reached through "on" differ from the defaults, so a
        // test can tell a view that was given back its own from one that was merely reset.
        EntityKind("mill", R"({ "components": { "MAP": { "Size": [2, 2, 2] } }, "prefab": {
            "use": "world/Standing", "set": { "body/SortingGroup.sortingOrder": 3 }, "children": [
            { "name": "sails", "active": false, "animator": { "controller": {
                "parameters": { "on": false }, "states": { "still": null, "turn": { "clip": { "loop": true,
                    "tracks": { "rotation.z": [[0, 0], [1, 360]] } } } },
                "transitions": [{ "from": "still", "to": "turn", "when": "on" }] } } }] } })");
        // With the stage at x 10, z 10, the hero ends at 10 + 4 = 14 on x and the clown stands at
        // z 10 - 5 = 5. The hero's scale goes from 1 to 2 and back, so an early end would show in
        // it.
        Data("templates/stage.json", R"({ "position": [10, 0, 10], "timelinePlayer": { "timeline": { "tracks": [
            { "is": "AnimationTrack", "target": "cast/hero", "clips": [{ "clip": {
                "tracks": { "position.x": [[0, 0], [1, 4]], "scale": [[0, 1], [0.5, 2], [1, 1]] } } }] },
            { "is": "AnimationTrack", "target": "clown/hat", "clips": [{ "clip": {
                "tracks": { "position.y": [[0, 0], [1, 2]] } } }] }] } },
            "children": [{ "name": "cast", "children": [{ "name": "hero" }] },
                         { "name": "clown", "position": [0, 0, -5], "children": [{ "name": "hat" }] }] })");
        ScriptTest::SetUp();
    }

    // The places are a quoted, comma-separated list, paired with the step's targets by index. As
    // an asset, the stage is built from its template for the playing and goes away after it.
    static std::string Play(std::string_view places, std::string_view more = "") {
        return Format(R"("tutorialActionPlayCutscene": { "Target": "stage", "isAsset": true,
            "EndTargetPositions": [{0}], {1} })",
                      places, more);
    }
    static SceneObject* Stage() { return Scenes::FindInAnyScene("stage"); }
    static Vector3 PlaceOf(const EntityBase& entity) { return entity.ViewObjectWorldPosition(); }
};

TEST_F(CutsceneSteps, ACopyPlaysWithOneEntityAfterTheOtherAndGivesBackAllThatWasTheirs) {
    // Both mills go to the same spot, so the first is destroyed at the end of its turn to free the
    // ground for the second.
    Ref<EntityBase> first = &Create("mill", {-12, 0, 0}), second = &Create("mill", {-12, 0, 6});
    for (const Ref<EntityBase>& mill : {first, second}) {
        SceneObject& view = *mill->ViewGameObject();
        auto& sails = *view.GetComponentBelow<Animator>(true);
        auto& group = *view.GetComponentBelow<SortingGroup>();
        sails.GetObject().SetActive(true);
        sails.SetBool("on", true);
        // The animator needs a few frames to pass from "still" to "turn", the state that is looked
        // for afterwards.
        Frames(3);
        const SceneObject* parent = view.Parent();
        const AnimatorController* controller = sails.Controller();

        // The path is written with a backslash here, and still finds the node cast/hero.
        Try({Play(R"("cast\\hero")")}, {mill});
        EXPECT_EQ(view.LogName().substr(view.LogName().find("stage")), "stage/cast/hero");
        // During the playing the view's own controller is off and its sorting order is 0, so both
        // have to be remembered to be put back.
        EXPECT_TRUE(!sails.Controller() && group.SortingOrder() == 0);
        RunFor(0.5);
        // Half of the way from 10 to 14 is 12; the tolerance allows for the length of a frame.
        EXPECT_NEAR(PlaceOf(*mill).x, 12, 0.2);
        EXPECT_FALSE(IsThrough());
        RunFor(0.6);
        EXPECT_TRUE(IsThrough());

        EXPECT_TRUE(view.Name() == "mill" && view.Parent() == parent && group.SortingOrder() == 3);
        // The controller alone isn't enough: its state and its parameter have to come back with
        // it.
        EXPECT_TRUE(sails.Controller() == controller && sails.CurrentState().IsName("turn") && sails.GetBool("on"));
        EXPECT_TRUE(SamePosition(PlaceOf(*mill), {14, 0, 10}));
        EXPECT_EQ(StandingAt({14, 0, 10}), mill) << "The ground knows of it";
        EXPECT_FALSE(Stage());
        mill->Destroy();
    }
}

TEST_F(CutsceneSteps, WhatIsMissingIsOneErrorAndTheRestPlays) {
    // Without a view, and with a handler that refuses visibility, the step can't get a view for
    // this entity.
    b->ViewObjectDestroy();
    b->OnThisVisibilityConfirm.Add<[](EntityBase&) { return false; }>();
    // By index, the first target meets a path that doesn't exist, the second has no view and the
    // third plays the hero. The places left over add no error, and the first hut stays at x 4.
    Try({Play(R"("cast/nobody", "clown", "cast/hero", "", "cast/hero")")}, {a, b, c, a});
    const auto errors = TakeErrors();
    ASSERT_EQ(errors.size(), 2u);
    EXPECT_THAT(errors[0], testing::HasSubstr("Unable to find object at path cast/nobody"));
    EXPECT_THAT(errors[1], testing::HasSubstr("Can't create view object for " + b->LogName()));
    RunFor(1.1);
    EXPECT_TRUE(IsThrough() && SamePosition(PlaceOf(*c), {14, 0, 10}) && SamePosition(PlaceOf(*a), {4, 0, 0}));

    // The hut takes the clown's place, and the hat goes with the old node. The track for it has
    // nothing to move, but the step still ends and the hut stays where the clown stood.
    Try({Play(R"("clown")")}, {a});
    EXPECT_TRUE(TookOneError("Unable to find object for binding at path clown/hat"));
    RunFor(1.1);
    EXPECT_TRUE(IsThrough() && SamePosition(PlaceOf(*a), {10, 0, 5}));

    Run({R"("tutorialActionPlayCutscene": {})", Pause});
    EXPECT_TRUE(TookOneError("There is no cutscene to play"));
    EXPECT_EQ(script->StageIndex(), 1);
}

TEST_F(CutsceneSteps, HoweverItIsBrokenOffTheEntitiesComeBack) {
    const std::string hero = Play(R"("cast/hero")"), atOnce = Play(R"("cast/hero")", R"("WaitForComplete": false)");
    for (void (Tutorial::*end)() : {&Tutorial::Stop, &Tutorial::Break, &Tutorial::Destroy}) {
        Try({hero}, {a});
        // At 0.4 the scale is on its way from 1 to 2, so a scale of 1 afterwards shows that it was
        // put back.
        RunFor(0.4);
        (*script.*end)();
        Frames(2);
        EXPECT_FALSE(Stage());
        EXPECT_EQ(a->ViewGameObject()->Name(), "hut");
        EXPECT_EQ(a->ViewGameObject()->LocalScale(), Vector3(1)) << "It isn't left in the middle of a hop";
        EXPECT_EQ(StandingAt(PlaceOf(*a)), a);
    }

    Try({hero}, {a});
    // The actor goes in the middle of its playing. The step has to finish without it and still
    // clear the stage away.
    a->Destroy();
    RunFor(1.1);
    EXPECT_TRUE(IsThrough() && !Stage());

    // Not waited for, it plays on behind its script, but not into the next farm.
    Try({atOnce}, {b});
    EXPECT_TRUE(IsThrough());
    script->Stop();
    // Stopping the script doesn't cut this playing short: the entity still acts at 0.5 and is back
    // after 1.1.
    RunFor(0.5);
    EXPECT_EQ(b->ViewGameObject()->Name(), "hero");
    RunFor(0.6);
    EXPECT_TRUE(b->ViewGameObject()->Name() == "hut" && !Stage());
    // Who is called into another one leaves the first.
    EntityBase& mill = Create("mill");
    Try({atOnce}, {&mill});
    RunFor(0.5);
    Try({hero}, {&mill});
    // The first playing would end 0.5 into the second. At 0.7 the mill still acts, so that end
    // must not pull it out of the playing it has moved to.
    RunFor(0.7);
    EXPECT_EQ(mill.ViewGameObject()->Name(), "hero");
    RunFor(0.4);
    EXPECT_TRUE(IsThrough() && mill.ViewGameObject()->Name() == "mill" && !Stage());
    // This would be null if the second playing had taken the mill over with its controller still
    // off and remembered that as its own.
    EXPECT_TRUE(mill.GetViewComponentInChildren<Animator>()->Controller());

    Try({atOnce}, {c});
    SaveAndReload();
    EXPECT_FALSE(Stage());
    EXPECT_EQ(Find("kiosk").ViewGameObject()->Name(), "kiosk");
    Try({hero}, {&Find("hut")});
    // The scene goes in the middle of it.
}

TEST_F(CutsceneSteps, ACutsceneOfTheSceneTakesInAnEntityOnceAndLeavesItAloneAfterwards) {
    script = &Build<Tutorial>(R"({ "tutorial": {}, "children": [
        { "name": "stage", "use": "stage" },
        { "tutorialActionSetTarget": { "kinds": ["kiosk"] } },
        { "tutorialActionPlayCutscene": { "Target": "#stage", "EndTargetPositions": ["cast/hero"] } },
        { "tutorialActionPause": {} }] })");
    script->Begin();
    RunFor(1.1);
    // The stage is a child of the script but not a step, so the target step is 0, the cutscene 1
    // and the Pause 2.
    EXPECT_EQ(script->StageIndex(), 2);
    EXPECT_TRUE(SamePosition(PlaceOf(*c), {14, 0, 10}));

    c->SetViewObjectWorldPosition({-1, 0, 8});
    // The scene's stage isn't built anew. Its hero node gave way to the kiosk in the first
    // playing, so the path finds nothing and the kiosk stays where it was put.
    script->StateChange(&StepAt(1));
    EXPECT_TRUE(TookOneError("Unable to find object at path cast/hero"));
    RunFor(0.5);
    EXPECT_TRUE(SamePosition(PlaceOf(*c), {-1, 0, 8}));
    // What an earlier playing set going must not end this one.
    script->StateChange(&StepAt(1));
    TakeErrors();
    // That is 1.2 since the second playing began but 0.7 since the third, so the step must still
    // be waiting. At 1.1 it is the third that ends it.
    RunFor(0.7);
    EXPECT_EQ(script->StageIndex(), 1);
    RunFor(0.4);
    EXPECT_EQ(script->StageIndex(), 2);
}

TEST_F(CutsceneSteps, AnEntitysOwnPlayerGetsItsSequenceBack) {
    // The text stops after a comma, so the caller adds further members or just the closing brace.
    // The track names no target and moves the object that has the player.
    const std::string play = R"("tutorialActionPlayCutsceneAtTarget": { "Timeine": { "tracks": [
        { "is": "AnimationTrack", "clips": [{ "clip": { "tracks": { "scale": [[0, 1], [1, 2]] } } }] }] }, )";
    Try({play + "}"}, {a, b});
    // There is one error for the whole list, not one per target, and the script goes on.
    EXPECT_TRUE(TookOneError("No cutscene player was found on the targets"));
    EXPECT_EQ(script->StageIndex(), 1);

    auto& player = b->ViewGameObject()->AddComponent<TimelinePlayer>();
    const Owned<Timeline> own = Make<Timeline>();
    player.SetTimeline(own);
    Try({play + "}"}, {a, b});
    RunFor(0.5);
    EXPECT_FALSE(IsThrough() || player.GetTimeline() == own);
    RunFor(0.6);
    EXPECT_TRUE(IsThrough() && player.GetTimeline() == own);
    // The sequence is given back, but the scale that the clip ended on stays.
    EXPECT_EQ(b->ViewGameObject()->LocalScale(), Vector3(2));

    Try({play + R"("WaitForComplete": false })"}, {b});
    EXPECT_TRUE(IsThrough());
    // The waited-for playing starts while the one before is still on. What the player gets back
    // must be its own timeline, not the one that the first playing had put in.
    Try({play + "}"}, {b});
    RunFor(1.1);
    EXPECT_TRUE(IsThrough() && player.GetTimeline() == own);
}

}
