/*
 * Checks how steps fill, change and drop a script's two lists, entity targets and UI targets, and
 * what follows from them for taps and pointers. Select, Await and Slot write the JSON of a step,
 * Run plays the steps, and Chosen turns both lists into text such as "AB|knob". The lists can
 * still be read when a run is over, so a Pause is needed only where the script has to be playing
 * while something changes.
 */
#include "ScriptTest.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/scene/Scenes.h"
#include "game_steps/targets/TutorialActionSetTarget.h"
#include "game_steps/targets/TutorialActionSetUITarget.h"
#include "presentation/behaviours/DynamicTarget.h"
#include "ui/pointers/FloatingGUI.h"

namespace {

class TargetSteps : public ScriptTest {
protected:
    static std::string Select(std::string members) { return R"("tutorialActionSetTarget": {)" + members + "}"; }
    static std::string Await(std::string members) { return R"("tutorialActionSetTargetDynamic": {)" + members + "}"; }
    // When more is empty, the object ends in a comma, which the JSON reader has to accept.
    static std::string Slot(std::string action, std::string more = "") {
        return R"("tutorialActionTargetsStore": { "Action": ")" + action + "\", " + more + "}";
    }
    // The name is set before Attach, so the target already carries it when it appears on the
    // object.
    static DynamicTarget& Mark(SceneObject& object) {
        auto& target = *new DynamicTarget;
        target.Name = "goal";
        return static_cast<DynamicTarget&>(object.Attach(target));
    }
};

TEST_F(TargetSteps, EntitiesAreChosenByKindIdOrCategoryInEachOrder) {
    const std::string all = R"("kinds": ["hut", "kiosk"], "Order": )";
    struct Case {
        std::string members, chosen, name = "EntitySelect: hut";
    };
    // A kind that is listed twice gives its entities twice. Adding 65536 leaves the low 16 bits of
    // an ID as they are, and C is still found; the unknown 9999 is skipped. A step's name shows
    // just the first entry of its list.
    const Case cases[] = {{R"("kinds": ["hut", "hut"])", "ABAB"},
                          {R"("categories": ["homes"])", "AB", "EntitySelect: homes"},
                          {R"("Type": "ByCategory", "data": [7])", "", "EntitySelect: Unknown"},
                          {Format(R"("Type": "ByID", "data": [{0}, 9999, {1}])", 65536 + c->ID(), a->ID()), "CA",
                           Format("EntitySelect: {0}", 65536 + c->ID())},
                          {"", "", "EntitySelect: "},
                          {R"("data": [])", "", "EntitySelect"},
                          {all + R"("NoChanged")", "ABC"},
                          {all + R"("Reversed")", "CBA"},
                          {all + R"("LeftToRight")", "CBA"},
                          {all + R"("RightToLeft")", "ABC"},
                          {all + R"("BottomToTop")", "BAC"},
                          {all + R"("TopToBottom")", "CAB"},
                          {all + R"("CameraDistance")", "BCA"}};
    // From this point B is 4 away, C about 8.6 and A about 10, hence BCA. The other orders fit a
    // view turned by 45 degrees: x - z grows from left to right (C -9, B -3, A 4) and x + z from
    // bottom to top (B -9, A 4, C 7).
    WorldTouches::LookAt({-6, 0, 1});
    for (const Case& each : cases) {
        Run({Select(each.members)});
        EXPECT_EQ(Chosen(), each.chosen) << each.members;
        EXPECT_EQ(StepAt(0).GetName(), each.name);
    }

    std::set<std::string> drawn;
    Write({Select(all + R"("Random")")});
    // Random mixes the huts but keeps the kiosk behind them, so two results are possible. If both
    // are equally likely, thirty runs miss one of them about once in 500 million times.
    for (int run = 0; run < 30; ++run) script->Begin(), drawn.insert(Chosen());
    EXPECT_THAT(drawn, testing::ElementsAre("ABC", "BAC"));

    // Without a camera the list stays as it was chosen, even for Reversed.
    DestroyNow(&GameCamera::Instance()->GetObject());
    Run({Select(all + R"("Reversed")")});
    EXPECT_EQ(Chosen(), "ABC");
}

TEST_F(TargetSteps, WhatMayBeTouchedFollowsTheLists) {
    // A has no view from here on, yet it has to be touchable as long as it is a target.
    a->ViewObjectDestroy();
    Run({Restrict, Huts, Pause, R"("tutorialActionDropSecondaryTargets": {})", Knob(), Pause,
         R"("tutorialActionClearTarget": { "ClearUIs": false })", Pause, R"("tutorialActionClearTarget": {})", Pause});
    auto touchable = [&] {
        return std::vector{MayTap(*a), MayTap(*b), MayTap(*c),
                           !GameCamera::CheckUIClickBlocked(&WidgetAt("knob"), true)};
    };
    // One row for each Pause, in the order A, B, C, knob. Dropping the secondary targets leaves A,
    // the first hut; ClearUIs false empties the entities but spares the widget.
    for (auto expected : {std::vector{true, true, false, false},
                          {true, false, false, true},
                          {false, false, false, true},
                          {false, false, false, false}}) {
        EXPECT_EQ(touchable(), expected) << script->StageIndex();
        GoOn();
    }
}

TEST_F(TargetSteps, TheSelectionThatFinishesLastIsKeptUpToDateWhileTheRunGoesOn) {
    const std::string huts = Select(R"("kinds": ["hut"], "AutoUpdate": true)");
    Run({huts, Select(R"("kinds": ["kiosk"], "AutoUpdate": true)"), Pause, Kiosk, Pause});
    EXPECT_EQ(Chosen(), "C");
    // The kiosk was chosen last, but the first selection is the last to finish, so it is the huts
    // that are chosen anew when an entity goes.
    b->Destroy();
    EXPECT_EQ(Chosen(), "A");
    Create("hut", {10, 0, 10});
    EXPECT_EQ(script->Targets().size(), 2u);
    GoOn();
    // A spirit is in neither selection, but its arrival would set off an update if one were still
    // followed.
    Create("spirit");
    EXPECT_EQ(Chosen(), "C") << "A selection without AutoUpdate ends it";

    Run({huts, R"("tutorialActionClearTarget": {})"});
    Create("spirit");
    EXPECT_EQ(Chosen(), "") << "The run was over before the step had finished";
}

TEST_F(TargetSteps, ADynamicTargetIsAwaitedAndFollowed) {
    // With no name, or with no wait, the step ends the run at once, and the targets chosen before
    // it are gone.
    for (const char* members : {R"("TargetName": "")", R"("WaitToAppear": false)"}) {
        EXPECT_FALSE(Run({Huts, Knob(), Await(members)}).IsPlaying());
        EXPECT_EQ(Chosen(), "");
    }

    Run({Pause, Restrict, Await(R"("TargetName": "goal", "ApplyArrow": true, "AutoUpdate": true)"), Pause});
    GoOn();
    // A dynamic target without the awaited name doesn't count, so the script stays at step 2.
    Build(R"({ "dynamicTarget": {} })");
    EXPECT_EQ(script->StageIndex(), 2);
    // The marked object is the view of B, so B itself becomes an entity target, while the marked
    // widget joins the UI targets.
    DynamicTarget& first = Mark(*b->ViewGameObject());
    EXPECT_EQ(script->StageIndex(), 3);
    Mark(WidgetAt("knob"));
    EXPECT_EQ(Chosen(), "B|knob");
    EXPECT_TRUE(MayTap(*b));
    EXPECT_EQ(FloatingGUI::GetTarget(script), b->ViewGameObject());

    // The step has been left, but its AutoUpdate goes on: B drops out and the arrow moves to the
    // knob.
    script->StateChange(&StepAt(0));
    first.SetEnabled(false);
    EXPECT_EQ(Chosen(), "|knob");
    EXPECT_EQ(FloatingGUI::GetTarget(script), &WidgetAt("knob"));
    EXPECT_FALSE(StepAt(2).IsComplete()) << "Its turn has not come again";
    script->Stop();

    Run({Await(R"("TargetName": "goal", "ApplyArrow": true, "UseFrame": true)"), Pause});
    // Without AutoUpdate a target that appears later isn't added.
    first.SetEnabled(true);
    EXPECT_EQ(Chosen(), "|knob");
    EXPECT_TRUE(FindWidget("FloatingFrame"));
}

TEST_F(TargetSteps, PathsTakeTheFirstOfEachNameAndTheNewestScene) {
    Data("scenes/One.json",
         R"({ "children": [ { "name": "top", "children": [{ "name": "x" }, { "name": "only" }] } ] })");
    Data("scenes/Two.json", R"({ "children": [ { "name": "top", "children": [{ "name": "x" }] },
                                               { "name": "twin", "children": [{ "name": "late" }] } ] })");
    Scenes::Load("One", Scenes::Mode::Additive);
    Scenes::Load("Two", Scenes::Mode::Additive);
    // Gives "Two" a second "top". Its child "late" must stay out of reach, as a path follows only
    // the first object of each name.
    Scenes::FindObject("Two/twin")->SetName("top");
    Run({R"("tutorialActionSetUITarget": { "objectPath": ["One/top/x", "top/x", "top/only", "Two/top/late", "", "One"] })"});
    EXPECT_EQ(Chosen(), "|x|x|only|-|-|-");
    auto& step = StepAt<TutorialActionSetUITarget>(0);
    // Chosen shows names alone, so the path has to prove that the second x is the one in the newer
    // scene.
    EXPECT_EQ(step.GetPath(step.Data()[1]), "Two/top/x");

    // A new object doesn't make the step look again; the change of the active scene does.
    SceneObject::Create("late", Scenes::FindObject("Two/top"));
    EXPECT_FALSE(step.Data()[3]);
    Scenes::SetActive("One");
    EXPECT_TRUE(step.Data()[3]);
    step.SetData({nullptr, Scenes::FindObject("One/top/only")});
    EXPECT_THAT(step.objectPath, testing::ElementsAre("", "One/top/only"));
}

TEST_F(TargetSteps, SlotsKeepListsButNoEntityThatIsGone) {
    const std::string global = R"("UseGlobalStorage": true)";
    // Load replaces both lists, so an empty slot empties them, and slot 4 is apart from the
    // default one. The last two cases belong together: the first of them stores the huts globally,
    // and the next script loads them.
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{Huts, Knob(), Slot("Load")}, ""},
        {{Huts, Knob(), Slot("Add"), Slot("Add"), Slot("Load")}, "ABAB|knob|knob"},
        {{Huts, Slot("Add"), Kiosk, Slot("Replace"), Huts, Slot("Replace", R"("Slot": 4)"), Slot("Load")}, "C"},
        {{Huts, Slot("Replace"), Slot("Clear"), Slot("Load")}, ""},
        {{Huts, Slot("Replace", global), Slot("Load")}, ""},
        {{Slot("Clear"), Slot("Load", global)}, "AB"}};
    for (const auto& [steps, chosen] : cases) {
        Run(steps);
        EXPECT_EQ(Chosen(), chosen);
    }
    a->Destroy();
    script->Begin();
    EXPECT_EQ(Chosen(), "B");

    EXPECT_FALSE(Run({Slot("Add", R"("Slot": 5)")}).IsPlaying());
    EXPECT_TRUE(TookOneError("no slot 5"));
    EXPECT_EQ(StepAt(0).GetName(), "StoreTargets: Add, Slot 5");
}

TEST_F(TargetSteps, AScriptsWishForTapsOverrulesLowerOnesAndTheUntappableAreDropped) {
    auto wish = [](std::string what) { return R"("tutorialActionSetClickable": { "IsClickable": ")" + what + "\" }"; };
    Create("spirit");
    // The script's wish beats the 4 on A but not the 6 on B. After "Reset" the 4 counts again, so
    // A is dropped too.
    MapOf(*a).IsClickableSet(&Me(), false, 4);
    MapOf(*b).IsClickableSet(&Me(), false, 6);
    const std::string all = Select(R"("kinds": ["spirit", "hut", "kiosk"])"),
                      drop = R"("tutorialActionDropUnclikable": {})";
    Run({all, wish("Yes"), drop, Pause, wish("Reset"), drop, Pause});
    EXPECT_EQ(Chosen(), "AC");
    GoOn();
    EXPECT_EQ(Chosen(), "C");
}

TEST_F(TargetSteps, BubbleAnchorsOrTheirGroupsStandInForEntities) {
    a->GetBubbleNode()->GroupAdd("ready");
    Create("spirit");
    const std::string all = Select(R"("kinds": ["hut", "spirit"])");
    // A has the group and gives it, B gives its bubble node instead, and the spirit adds nothing.
    Run({all, Knob(), R"("tutorialActionSelectBubbleNode": { "TargetBubble": "ready" })"});
    EXPECT_EQ(Chosen(), "|ready|bubble node");
    Run({Kiosk, Knob(), R"("tutorialActionSelectBubbleNode": { "AutoClearTargets": false })"});
    EXPECT_EQ(Chosen(), "C|knob|bubble node");
}

TEST_F(TargetSteps, SimulatedTapsReachEachTargetThoughTheyRefillTheList) {
    static std::vector<Ref<EntityBase>> doomed;
    // The huts are tapped in the order A, B and taken from the back here, so each is destroyed by
    // its own tap while AutoUpdate refills the list.
    doomed = {b, a};
    for (EntityBase* hut : doomed)
        MapOf(*hut).OnSelectSecond.Add<[] { doomed.back()->Destroy(), doomed.pop_back(); }>();
    Run({Select(R"("kinds": ["hut"], "AutoUpdate": true)"), Pause, R"("tutorialActionSimulateClick": {})", Pause});
    GoOn();
    EXPECT_TRUE(doomed.empty());
    EXPECT_EQ(script->StageIndex(), 3);
}

}
