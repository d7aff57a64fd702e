/*
 * Plays short scripts whose conditions wait for taps or windows, and checks when a script goes on
 * and what may be tapped meanwhile. A test gives Run its steps, touches the map, a widget or a
 * window, and compares StageIndex, counted from 0, with the step that has to be current. Each list
 * given to Run ends with Pause, which holds the script after the last condition.
 */
#include "ScriptTest.h"
#include "engine/ui/Button.h"
#include "engine/ui/Panel.h"
#include "game_steps/taps/UIClickTrigger.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"

namespace {

class TapSteps : public ScriptTest {
protected:
    static constexpr float Reaction = 0.1f;  // more than a step takes to go on after a tap

    static inline const std::string Block =
        R"("tutorialActionCtrl": { "AllowTargets": false, "AllowUITargets": false })";
};

TEST_F(TapSteps, AnyPressCountsWhateverIsRestricted) {
    Run({Block, Condition("Anyclick"), Condition("Anyclick"), Pause});
    // Block passes by itself, so the script waits at step 1 and the two presses have to lead to 2
    // and 3.
    for (int step : {2, 3}) {
        WorldTouches::Press({1, 0, 1});
        EXPECT_EQ(script->StageIndex(), step) << "One press, one step";
        WorldTouches::Release();
    }
}

TEST_F(TapSteps, AWidgetThatIsWaitedForIsTheOnlyOneThatCanBeTapped) {
    SceneObject& knob = WidgetAt("knob");
    knob.AddComponent<Panel>();
    Run({Block, Condition("ClickUI"), Pause});
    TapWidget(knob);
    RunFor(Reaction);
    EXPECT_EQ(script->StageIndex(), 1) << "It is no target";

    // The first two steps pass at once, which leaves the conditions at 2 and 3, both waiting for
    // the same knob.
    Run({Block, Knob(), Condition("ClickUI"), Condition("ClickUI"), Pause});
    for (int step : {2, 3}) {
        EXPECT_FALSE(GameCamera::CheckUIClickBlocked(&knob, false));
        EXPECT_FALSE(MayTap(*a));
        TapWidget(knob);
        EXPECT_TRUE(StepAt(step).IsComplete());
        RunFor(Reaction);
        EXPECT_EQ(script->StageIndex(), step + 1);
    }
    EXPECT_TRUE(GameCamera::CheckUIClickBlocked(&knob, false));
    EXPECT_FALSE(knob.GetComponent<UIClickTrigger>());

    // A condition that is entered once more and cut short by Stop has to remove its trigger
    // without a tap.
    script->StateChange(&StepAt(2));
    script->Stop();
    EXPECT_FALSE(knob.GetComponent<UIClickTrigger>());
}

TEST_F(TapSteps, AButtonThatHidesItselfIsStillSeenToBeTapped) {
    auto& button = WidgetAt("knob").AddComponent<Button>();
    // Switches the object off during the tap, so the step can't rely on an active button
    // afterwards.
    button.AddListener({&button, [&] { button.GetObject().SetActive(false); }});
    Run({Knob(), Condition("ClickUI"), Pause});
    TapWidget(button.GetObject());
    RunFor(Reaction);
    EXPECT_FALSE(button.GetObject().IsActive());
    EXPECT_EQ(script->StageIndex(), 2);
}

TEST_F(TapSteps, AnEntityThatIsWaitedForIsTheOnlyOneThatCanBeTappedAndMayKeepItsWindowShut) {
    static int reactions = 0;
    for (EntityBase* entity : {a.Get(), b.Get()}) MapOf(*entity).OnSelectSecond.Add<[] { ++reactions; }>();
    const std::string click = R"("tutorialStageClickEntity": {})",
                      first = R"("tutorialStageClickEntity": { "HighPriority": true })";
    Run({Block, Huts, click, first, Pause});
    EXPECT_TRUE(MayTap(*a) && MayTap(*b) && !MayTap(*c));
    MapOf(*a).OnObjectSelect();
    EXPECT_EQ(script->StageIndex(), 3);
    EXPECT_EQ(reactions, 1);
    // HighPriority keeps the tap for the script: the index moves to 4, but the listener that would
    // count it isn't reached.
    MapOf(*b).OnObjectSelect();
    EXPECT_EQ(script->StageIndex(), 4);
    EXPECT_EQ(reactions, 1);
    EXPECT_FALSE(MayTap(*a) || MayTap(*b));
    MapOf(*a).OnObjectSelect();
    EXPECT_EQ(reactions, 2) << "Nobody takes the tap any more";

    // Without a target there is nothing to wait for, so the step passes at once.
    Run({click, Pause});
    EXPECT_EQ(script->StageIndex(), 1);
}

TEST_F(TapSteps, ACalmMomentIsOneWithoutWindowsInThisTurn) {
    auto* window = GUIManager::OpenWindow<WindowBase>();
    Run({Condition("NoWindows"), Pause, Condition("NoWindows"), Pause});
    RunFor(1);
    EXPECT_EQ(script->StageIndex(), 0);
    window->Close();
    RunFor(1);
    EXPECT_EQ(script->StageIndex(), 1);

    // What the first turn still has in the queue isn't the second's.
    window->Open();
    script->StateChange(&StepAt(2));
    window->Close();
    // Leaves the condition right after the window closed, before any time has run, and enters it
    // again with the window open.
    script->StateChange(&StepAt(1));
    window->Open();
    script->StateChange(&StepAt(2));
    RunFor(1);
    EXPECT_EQ(script->StageIndex(), 2);

    // The window is still open from above; IgnoreWindows lets the step pass all the same.
    Run({Condition("NoWindows", R"("IgnoreWindows": true)"), Pause});
    RunFor(1);
    EXPECT_EQ(script->StageIndex(), 1);
}

TEST_F(TapSteps, WindowsAreWaitedForByTheirClass) {
    const std::string any = Condition("WindowOpened"),
                      plain = Condition("WindowOpened", R"("WindowType": "WindowBase")"),
                      closed = Condition("WindowClosed", R"("WindowType": "WindowBase")");
    auto* guide = GUIManager::GetWindow<UITutorialInterface>();
    auto* window = GUIManager::GetWindow<WindowBase>();

    Run({plain, Pause});
    guide->WindowBase::Open();
    EXPECT_EQ(script->StageIndex(), 0) << "It is of a derived class";
    // The guide is still open. Its opening didn't count for the base class, but a step that begins
    // while it is open passes.
    Run({plain, Pause});
    EXPECT_EQ(script->StageIndex(), 1) << "It was open already";

    // Without a class the step still waits for a new opening, although the guide is open already.
    Run({any, closed, Pause});
    EXPECT_EQ(script->StageIndex(), 0);
    window->Open();
    EXPECT_EQ(script->StageIndex(), 1);
    guide->WindowBase::Close();
    EXPECT_EQ(script->StageIndex(), 1);
    window->Close();
    EXPECT_EQ(script->StageIndex(), 2);
    Run({closed, Condition("WindowClosed"), Pause});
    EXPECT_EQ(script->StageIndex(), 1) << "It was closed already, and no class is never";

    EXPECT_EQ(StepAt(0).GetName(), "WindowClosed: WindowBase");
    EXPECT_EQ(StepAt(1).GetName(), "WindowClosed: None");
    // The third step names its window through an object, and its label shows the class of the part
    // found there.
    Write({any, plain, R"("tutorialConditionWindowOpened": { "Target": "#old" }, "children": [
        { "name": "old", "active": false, "parts": ["UITutorialInterface"] }])"});
    EXPECT_EQ(StepAt(0).GetName(), "WindowOpen: Any");
    EXPECT_EQ(StepAt(1).GetName(), "WindowOpen: WindowBase");
    EXPECT_EQ(StepAt(2).GetName(), "WindowOpen: UITutorialInterface");
}

}
