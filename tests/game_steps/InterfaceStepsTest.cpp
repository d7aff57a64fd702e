/*
 * Runs the script steps that act on the interface: opening, closing and blocking windows, hiding
 * the display, changing a text and showing bubbles. Each script halts at its Pause steps, so a
 * test can look at the result, and GoOn lets it run to the next one. Blocks and hidden parts live
 * in GUIManager and outlast a single step, so much of the testing is about who lifts them: a later
 * step, the end of the script or a reload.
 */
#include "ScriptTest.h"
#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Text.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"

namespace {

class InterfaceSteps : public ScriptTest {
protected:
    // The classes go into the list as they are, so callers write the quotes and commas themselves.
    static std::string Block(std::string_view classes, std::string_view text = "") {
        return Action("BlockWindow", Format(R"("Types": [{0}], "BlockText": "{1}")", classes, text));
    }
    static WindowBase& Plain() { return *GUIManager::GetWindow<WindowBase>(); }
    static WindowBase& Guide() { return *GUIManager::GetWindow<UITutorialInterface>(); }
    // The window is shut again whatever came of it, so the next question starts from a closed
    // window.
    static bool Opens(WindowBase& window) {
        const bool opened = window.Open();
        window.CloseNow();
        return opened;
    }
};

TEST_F(InterfaceSteps, WindowsAreOpenedAndClosedByTheirClass) {
    const std::string open = Action("UIOpen", R"("Target": "WindowBase")");
    Run({open, Pause, Action("UIClose", R"("WindowType": "UITutorialInterface")"), Pause,
         Action("UIClose", R"("WindowType": "WindowBase")"), open, Pause, Action("UIClose"),
         Action("UIOpen", R"("Target": "UIStorage")"), Action("UIOpen"), Pause});
    EXPECT_TRUE(Plain().IsOpened());
    // This closes a window of another class, so the plain one stays. The next GoOn closes it and
    // opens it again before the pause.
    GoOn();
    EXPECT_TRUE(Plain().IsOpened());
    GoOn();
    EXPECT_TRUE(Plain().IsOpened());
    Plain().SetSettings(WindowSettings::ManualCloseOnly);
    // Without a WindowType the step closes even a window marked ManualCloseOnly. The two UIOpen
    // steps after it find nothing to open, yet the script goes on to its last pause, at index 10.
    GoOn();
    EXPECT_FALSE(Plain().IsOpened());
    EXPECT_EQ(script->StageIndex(), 10) << "There is no such window here";
}

TEST_F(InterfaceSteps, ABlockTakesThePlaceOfTheOneBeforeAndEndsWithItsTutorial) {
    Run({Block(R"("WindowBase", "UIStorage")"), Pause}, "first");
    // Run puts the new tutorial into script, so the first one is kept here to be stopped later.
    const Ref<Tutorial> first = script;
    EXPECT_FALSE(Opens(Plain()));
    EXPECT_TRUE(Plain().OpenForced());
    Plain().CloseNow();
    // A BlockWindow without Types, after the pause, lifts the block.
    Run({Block(R"("UITutorialInterface")"), Pause, Action("BlockWindow"), Pause}, "second");
    EXPECT_TRUE(Opens(Plain()) && !Opens(Guide()));
    first->Stop();
    EXPECT_FALSE(Opens(Guide())) << "This block isn't the first one's";
    GoOn();
    EXPECT_TRUE(Opens(Guide()));

    // However a tutorial ends, its block must go with it, or the window would stay shut for good.
    for (void (Tutorial::*end)() : {&Tutorial::Stop, &Tutorial::Break, &Tutorial::Destroy}) {
        Run({Block(R"("WindowBase")"), Pause});
        EXPECT_FALSE(Opens(Plain()));
        (*script.*end)();
        EXPECT_TRUE(Opens(Plain()));
    }
    Run({Block(R"("WindowBase")"), Pause});
    SaveAndReload();
    EXPECT_TRUE(Opens(Plain()));

    auto& stage = Build<TutorialBase>("{ \"tutorialBase\": {}, \"children\": [{" + Block(R"("WindowBase")") + "}] }");
    stage.Begin();
    EXPECT_FALSE(stage.IsPlaying() || Opens(Plain())) << "A quest's block stays until a step lifts it";
    Run({Action("BlockWindow")});
    EXPECT_TRUE(Opens(Plain()));
}

TEST_F(InterfaceSteps, TheDisplayIsHiddenUntilTheScriptIsOver) {
    auto hidden = [] {
        return std::string(GUIManager::IsUIHidden("Main") ? "M" : "") + (GUIManager::IsUIHidden("Bubbles") ? "B" : "");
    };
    for (void (Tutorial::*end)() : {&Tutorial::Stop, &Tutorial::Break, &Tutorial::Destroy}) {
        // Parts names the exceptions: the first step hides both, the second hides everything but
        // the bubbles, which leaves "M".
        Run({Action("MainUI"), Pause, Action("MainUI", R"("Parts": ["Bubbles"])"), Pause});
        EXPECT_EQ(hidden(), "MB");
        GoOn();
        EXPECT_EQ(hidden(), "M");
        (*script.*end)();
        EXPECT_EQ(hidden(), "");
    }
    Run({Action("MainUI"), Pause});
    SaveAndReload();
    EXPECT_EQ(hidden(), "");

    // What a step forces to be shown stays so after its script, unless that has hidden anything before.
    GUIManager::UIHideAll(&Me());
    Run({Action("MainUI", R"("Show": true, "Parts": ["Main"])")});
    EXPECT_EQ(hidden(), "M");
    Run({Action("MainUI"), Action("MainUI", R"("Show": true)"), Pause});
    EXPECT_EQ(hidden(), "");
    // This script had hidden something, so its forced showing ends with it. The main part falls
    // back under the player's own UIHideAll, while the bubbles stay shown through the earlier
    // script.
    script->Stop();
    EXPECT_EQ(hidden(), "M");
    Run({Action("MainUI", R"("Show": true)"), Pause, Action("MainUI", R"("Parts": ["Main", "Bubbles"])"), Pause});
    EXPECT_EQ(hidden(), "");
    // Both parts are excepted from this hiding, but it replaces the forced showing, so the main
    // part is hidden by UIHideAll again.
    GoOn();
    EXPECT_EQ(hidden(), "M");
}

TEST_F(InterfaceSteps, OnlyTheFirstTextIsChanged) {
    auto &first = WidgetAt("knob").AddComponent<Text>(), &second = Build(R"({ "name": "sign" })").AddComponent<Text>();
    Run({Pause, Action("ModifyText", R"("Text": "training_ok")"), Pause});
    // The pause leaves time to set the targets by hand. The two ahead of the knob are passed over,
    // and the sign after it keeps its empty text.
    script->UITargets() = {nullptr, a->ViewGameObject(), &first.GetObject(), &second.GetObject()};
    GoOn();
    EXPECT_TRUE(first.GetText() == "Got it!" && second.GetText().empty());
    EXPECT_EQ(StepAt(1).GetName(), "ModifyText: training_ok");
}

TEST_F(InterfaceSteps, ABubbleShowsForATimeOnTheFirstTargetOrOnAll) {
    // A null picture asks that there be no bubble icon at all.
    auto shows = [](const EntityBase& entity, const char* picture) {
        const auto found = Bubbles::GetBubbles<BubbleIcon>(entity.GetBubbleNode());
        return (found.empty() ? nullptr : found.front()->GetSprite()) ==
               (picture ? Sprite::FindAsset(picture) : nullptr);
    };
    const std::string wheat = R"("Icon": "wheat")", all = R"(, "FirstTargetOnly": false)";
    Run({Huts, Action("ShowBubble", wheat), Pause, Action("ShowBubble", wheat + all + R"(, "Time": 0)"), Pause,
         Action("ShowBubble", R"("CustomBubble": "bubbles/Button", "Icon": "corn")"), Pause,
         Action("ShowBubble", all.substr(2)), Pause});
    EXPECT_TRUE(shows(*a, "wheat") && shows(*b, nullptr));
    RunFor(6);
    EXPECT_TRUE(shows(*a, nullptr));
    GoOn();
    // Six seconds were enough to end the first bubble, but with a Time of 0 it stays until another
    // step changes it.
    RunFor(6);
    EXPECT_TRUE(shows(*a, "wheat") && shows(*b, "wheat"));
    GoOn();
    EXPECT_TRUE(shows(*a, "corn") && shows(*b, "wheat"));
    GoOn();
    RunFor(1);
    EXPECT_TRUE(shows(*a, nullptr) && shows(*b, nullptr));
}

}
