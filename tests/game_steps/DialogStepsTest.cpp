/*
 * Checks the lines that tutorial scripts say, either in the guide panel or in a bubble above an
 * entity: which of the two is used, what a tap closes, when the script goes on and what stays open
 * after it. Say makes a step for a bubble, and SayInPanel adds a position that sends the line to
 * the panel. Panel and bubble take time to open and close, so the tests let some pass before they
 * look or tap. Lines of several scripts may meet, and each may close or complete just what is its
 * own.
 */
#include "ScriptTest.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/ui/EventSystem.h"
#include "game_steps/dialogs/ExTutorialStageDialog.h"
#include "game_steps/dialogs/TutorialStageDialog.h"
#include "quests/steps/TutorialPrefab.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/BubbleDialog.h"

namespace {

class DialogSteps : public ScriptTest {
protected:
    using Guide = UITutorialInterface;
    using Place = Guide::TutorialPosition;

    static std::string Say(std::string members = "") {
        // The data fill the gap in the text, so "7" gives "Level 7!". The members follow a comma
        // and may be left out.
        return R"("tutorialStageDialog": { "Text": "new_level", "data": ["7"], )" + members + "}";
    }
    static std::string SayInPanel(std::string members = "") { return Say(R"("Position": "TopRight", )" + members); }
    static bool Speaks(const EntityBase& entity) { return entity.ViewGameObject()->GetComponentBelow<BubbleDialog>(); }
};

TEST_F(DialogSteps, LinesInPanelAndBubbleFollowEachOtherAndNextTakesTheOnlyTouch) {
    Run({R"("tutorialActionCtrl": { "AllowTargets": false })", Huts, SayInPanel(), Say(),
         Say(R"("SpeakerObject": "kiosk")"), SayInPanel(), Pause});
    EXPECT_EQ(StepAt(2).GetName(), "Dialog: new_level");
    RunFor(0.5);
    EXPECT_EQ(TextOf("Guide/line"), "Level 7!");
    TapWidget("Guide/next");
    // The first bubble belongs to the hut chosen as target, the second to the kiosk, which its
    // step names as speaker though it isn't the target.
    for (EntityBase* speaker : {a, c}) {
        RunFor(1.5);
        EXPECT_TRUE(Speaks(*speaker) && !Guide::IsOpen()) << "The closing panel is no window in the bubble's way";
        ASSERT_EQ(BubbleDialog::Opened().size(), 1u);
        TapWidget(*BubbleDialog::Opened()[0]->GetObject().FindChild("body/face/slide/box"));
    }
    RunFor(0.5);
    TapWidget("Guide/next");
    EXPECT_EQ(script->StageIndex(), 6);
    // The line's permission is held under its step, not under the script, so it must go with the
    // line while the script still runs.
    EXPECT_FALSE(GameCamera::GotPermissions(&StepAt(5)));
}

TEST_F(DialogSteps, ALineThatIsNotWaitedForStaysAndOnlyATapDismissibleOneOutlivesTheRun) {
    struct Case {
        const char* members;
        bool waits, closesByTap, outlives;
    };
    for (Case each : {Case{"", true, false, false},
                      {R"("CloseOnAnyClick": true)", true, true, false},
                      {R"("DoNotWait": true)", false, true, true},
                      {R"("HideNextButton": true, "CloseOnAnyClick": true)", false, false, false}}) {
        SCOPED_TRACE(each.members);
        Run({SayInPanel(each.members), Pause});
        RunFor(0.5);
        EXPECT_EQ(script->StageIndex() == 0, each.waits);
        // A step that waits for the player costs 1, one that doesn't costs 0.
        EXPECT_EQ(StepAt(0).GetCost(), each.waits);
        EXPECT_EQ(bool(FindWidget("Guide/next")), each.waits);
        Tap({300, 100});
        RunFor(0.5);
        EXPECT_EQ(Guide::IsOpen(), !each.closesByTap);
        // The tap may have closed the line, so the step is entered again to show it before the
        // script stops.
        script->StateChange(&StepAt(0));
        script->Stop();
        RunFor(0.5);
        EXPECT_EQ(Guide::IsOpen(), each.outlives);
    }

    Run({SayInPanel(R"("CloseOnAnyClick": true, "DoNotWait": true)")});
    RunFor(0.5);
    // This click goes straight to the hut and not through the panel, and still has to close the
    // line.
    EventSystem::OnClick(*a->ViewGameObject());
    RunFor(0.5);
    EXPECT_FALSE(Guide::IsOpen()) << "What another button opens would wait behind the line";

    Tutorial& earlier = Run({SayInPanel(), Pause});
    Run({SayInPanel()});
    EXPECT_EQ(earlier.StageIndex(), 1) << "A line that replaces another counts as its Next";
    // The panel now shows the second script's line, so stopping the first one must leave it open.
    earlier.Stop();
    RunFor(0.5);
    EXPECT_TRUE(Guide::IsOpen() && script->IsPlaying()) << "The line is the other script's by now";
}

TEST_F(DialogSteps, ABubbleNeedsAnAnchorAndFallsBackForGoodBehindAWindow) {
    Create("spirit");
    // With nothing to hang on, a bubble doesn't open, and its step lets the script run to its end
    // instead of holding it.
    EXPECT_FALSE(Run({Say(R"("SpeakerObject": "kiosk")")}).IsPlaying());
    EXPECT_FALSE(Run({R"("tutorialActionSetTarget": { "kinds": ["spirit"] })", Say()}).IsPlaying());
    EXPECT_TRUE(BubbleDialog::Opened().empty() && !Guide::IsOpen());
    EXPECT_TRUE(Run({Kiosk, R"("tutorialActionSelectBubbleNode": {})", Say()}).IsPlaying() && Speaks(*c));
    script->Stop();

    WindowBase* window = GUIManager::OpenWindow<WindowBase>();
    // The open window makes the step use the panel and keep TopLeft as its position. That is why
    // the next run stays in the panel, though the window is closed by then.
    Run({Huts, Say()}).Stop();
    window->CloseNow();
    script->Begin();
    EXPECT_TRUE(Guide::IsOpen() && !Speaks(*a));
    EXPECT_EQ(StepAt<TutorialStageDialog>(1).Position, Place::TopLeft);
}

TEST_F(DialogSteps, ANextOfAnEarlierTurnOrOfADestroyedScriptCompletesNothing) {
    for (const std::string& line : {Say(), SayInPanel()}) {
        Run({Huts, line, Pause});
        // Entering the step again replaces its line. The end of the old line must not count as the
        // Next of the new one, or the script would move on to the Pause.
        script->StateChange(&StepAt(1));
        RunFor(0.5);
        EXPECT_EQ(script->StageIndex(), 1);
        script->Stop();

        // The step behind the line makes the hut unclickable, so a branch that went on after its
        // script was destroyed would show.
        Run({Huts, R"("tutorialPrefab": {}, "children": [{)" + line + R"(}, { "tutorialActionSetClickable": {} }])"});
        DestroyNow(&script->GetObject());
        RunFor(0.5);
        EXPECT_TRUE(MapOf(*a).IsClickable()) << "The branch went on";
    }
}

TEST_F(DialogSteps, ClosingSparesOtherScriptsUnlessForcedAndAFreshLineWhenWeak) {
    // This script's bubble at the kiosk is set up once for all cases. The forced close takes it
    // away, so that case has to come last.
    Run({Kiosk, Say(), Pause});
    struct Case {
        const char* members;
        bool panelStays, othersStay;
    };
    for (Case each :
         {Case{R"("Weak": true)", true, true}, {"", false, true}, {R"("Weak": true, "Forced": true)", false, false}}) {
        // Neither line waits, so the script reaches the close step at once. The hut's bubble is
        // still seen right after and has gone a second later.
        Run({Huts, SayInPanel(R"("DoNotWait": true)"), Say(R"("HideNextButton": true)"),
             R"("tutorialStageDialogClose": {)" + std::string(each.members) + "}", Pause});
        EXPECT_TRUE(Speaks(*a));
        RunFor(1);
        EXPECT_EQ(Guide::IsOpen(), each.panelStays);
        EXPECT_EQ(Speaks(*c), each.othersStay);
        EXPECT_FALSE(Speaks(*a));
    }
}

TEST_F(DialogSteps, ABranchAddsALineOrWithoutATextTakesTheLastAway) {
    Run({R"("tutorialPrefab": {}, "children": [{)" + Pause + "}]", Pause});
    auto& branch = StepAt<TutorialPrefab>(0);
    // Without a Next button the line doesn't hold the branch, which goes on to the Pause added
    // behind it.
    ExTutorialStageDialog::AddDialog(branch, "guide_next", &Kind("rosa"), Place::Bottom, {.hideNextButton = true});
    branch.AddPause();
    // Without a text the step opens nothing and closes the line before it, so the second pass
    // finds no panel.
    ExTutorialStageDialog::AddDialog(branch, {}, nullptr, Place::Bottom, {});
    for (bool shown : {true, false}) {
        branch.CurrentStage()->Complete();
        RunFor(0.5);
        EXPECT_EQ(Guide::IsOpen(), shown);
        EXPECT_FALSE(FindWidget("Guide/next"));
    }
}

}
