/*
 * Checks how windows open, refuse, close and animate, with the three sample windows from Start()
 * or with scenes of their own. A test drives a window directly, by a tap or by the back key, lets
 * frames pass, and then compares the open windows, the frame on the screen or the shared notes.
 * Handlers are given as template arguments and so can't capture, which is why their counters and
 * lists are static.
 */
#include "core/language/Language.h"
#include "engine/system/Screen.h"
#include "engine/ui/Frame.h"
#include "presentation/effects/AudioController.h"
#include "ui/WindowSamples.h"
#include "ui/text/LocalizedText.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::IsEmpty;
using enum WindowSettings;

using Window = WindowsTest;

TEST_F(Window, OpeningClosesTheOthersFirst) {
    Start();
    high->Open();
    NotingWindow::notes.clear();
    // The sound's id goes into the same list, which fixes its place: after high has wholly closed
    // and before middle's OnOpen.
    AudioController::OnAudioRequested2D.Add<[](std::string_view id, float) { NotingWindow::notes.emplace_back(id); }>();
    GUIManager::OnWindowClosed.Add<[] { NotingWindow::notes.push_back("any closed"); }>();
    GUIManager::OnWindowOpened.Add<[] { NotingWindow::notes.push_back("any opened"); }>();

    EXPECT_TRUE(middle->Open());
    EXPECT_FALSE(middle->Open());
    EXPECT_THAT(NotingWindow::notes,
                ElementsAre("high OnAnimatorFinish", "high OnClose", "high closed", "any closed", "high OnAfterClose",
                            "window_open", "middle OnOpen", "middle opened", "any opened"));
    EXPECT_FALSE(high->GetObject().IsActive());
}

TEST_F(Window, ARefusalChangesNothingUnlessTheOpeningIsForced) {
    Start();
    static int asked = 0;
    low->Open();
    // The comma counts the call and then gives the answer. Middle has just the global handler to
    // ask, which makes 1; high has its own two and the global one, which makes 4. So all three are
    // asked for high, although one refuses.
    high->CanOpen.Add<[] { return ++asked, false; }>();
    high->CanOpen.Add<[] { return ++asked, true; }>();
    WindowBase::CanOpenGlobal.Add<[](WindowBase& window) { return ++asked, window.GetObject().Name() != "middle"; }>();

    EXPECT_FALSE(middle->Open());
    EXPECT_FALSE(high->Open());
    EXPECT_EQ(asked, 4);
    // TryOpen() now refuses before the handlers are asked, so the count stays at 4.
    high->refusesOpen = true;
    EXPECT_FALSE(high->Open());
    EXPECT_EQ(asked, 4);
    EXPECT_TRUE(high->CanBeOpened(false, false));
    EXPECT_THAT(OpenWindows(), ElementsAre("LowWindow"));

    EXPECT_TRUE(high->OpenForced());
    EXPECT_THAT(OpenWindows(), ElementsAre("HighWindow"));
}

TEST_F(Window, TheCloseButtonClosesItAtOnceAndItIsSeenUntilItsAnimationEnds) {
    Start();
    for (NotingWindow* window : {low, middle}) {
        window->Open();
        Settle();
        TapWidget(window->GetObject().Name() + "/close");
        EXPECT_FALSE(window->IsOpened());
        EXPECT_TRUE(window->GetObject().IsActive());
        RunFor(0.3);
        EXPECT_FALSE(window->GetObject().IsActive());
        EXPECT_THAT(NotingWindow::notes.back(), testing::EndsWith("OnAnimatorFinish"));
    }
}

TEST_F(Window, ReopenedWhileItLeavesItTurnsAroundWhereItIs) {
    Start();
    for (NotingWindow* window : {low, middle}) {
        const Frame& frame = Frame::Of(window->GetObject());
        window->Open();
        Settle();
        float restingTop = frame.ScreenRect().Max().y;
        window->Close();
        RunFor(0.15);
        float top = frame.ScreenRect().Max().y;
        // Proves that it is really on its way out; at rest, the check after reopening would tell
        // nothing.
        ASSERT_LT(top, restingTop - 10);

        window->Open();
        EXPECT_NEAR(frame.ScreenRect().Max().y, top, 1);
        RunFor(1);
        EXPECT_TRUE(window->GetObject().IsActive());
        EXPECT_NEAR(frame.ScreenRect().Max().y, restingTop, 0.1);
    }
}

TEST_F(Window, ItMayCloseItselfOnOpening) {
    Start();
    middle->SetSettings(HideMainUI);
    middle->closesOnOpen = true;
    // Open() still reports success, though OnOpen() closes the window again. Neither an open
    // window nor a hidden main UI may be left over from that.
    EXPECT_TRUE(middle->Open());
    Frames(2);
    EXPECT_FALSE(middle->GetObject().IsActive());
    EXPECT_FALSE(GUIManager::AnyWindowsOpened() || GUIManager::IsAnyUIHidden());
}

TEST_F(Window, TheBackKeyClosesAllButManualAndSecondaryWindows) {
    Start();
    static std::vector<bool> returns;
    GUIManager::OnReturn.Add<[](bool wasOpen) { returns.push_back(wasOpen); }>();
    low->SetSettings(Secondary);
    low->Open();
    PressBack();
    EXPECT_THAT(OpenWindows(), ElementsAre("LowWindow"));

    high->SetSettings(ManualCloseOnly);
    high->Open();
    middle->Open();
    // High withstands both middle's opening and the key, so the key closes middle and reports
    // true. The first press closed nothing and reported false. Low has gone by now, as Secondary
    // doesn't keep it open when others open.
    PressBack();
    EXPECT_THAT(OpenWindows(), ElementsAre("HighWindow"));
    EXPECT_THAT(returns, ElementsAre(false, true));

    high->SetSettings(NoCloseallOnOpen);
    middle->Open();
    PressBack();
    EXPECT_THAT(OpenWindows(), IsEmpty());
}

TEST_F(Window, ClosingAllByForceStillAsksEachAndBearsAShrinkingList) {
    Start();
    for (NotingWindow* window : {low, middle, high}) window->SetSettings(Popup), window->Open();
    low->refusesClose = true;
    GUIManager::CloseAllWindows(true);
    EXPECT_THAT(OpenWindows(), ElementsAre("LowWindow"));

    middle->Open(), high->Open();
    // Closing high closes low and middle while CloseAllWindows() is still at work on them. Low
    // still refuses, yet goes: Close(true) on the window itself overrides that, while
    // CloseAllWindows(true) did not.
    high->OnThisClosed
        .Add<[] { GUIManager::GetWindow<LowWindow>()->Close(true), WindowBase::Close<MiddleWindow>(); }>();
    GUIManager::CloseAllWindows(true);
    EXPECT_THAT(OpenWindows(), IsEmpty());
}

TEST_F(Window, ItFitsAScreenThatIsTurned) {
    StartGame(
        Scene(R"({ "name": "wide", "use": "widgets/Window", "frame": { "size": [1200, 600] }, "parts": ["LowWindow"] },
                       { "name": "turning", "use": "widgets/Window", "frame": { "size": [1200, 600] },
                         "parts": ["HighWindow"], "windowBody": { "portraitSize": [800, 1000] } })"));
    auto shownSize = [](WindowBase* window) { return Settle(), Frame::Of(window->GetObject()).ScreenRect().Size(); };
    EXPECT_NEAR(shownSize(GUIManager::OpenWindow<LowWindow>()).x, 1200, 1);
    Screen::SetSize({900, 1600});
    // Without a portrait size the window is narrowed from 1200 to fit the 900 wide screen. The
    // other one takes 800 by 1000, which fits as it is, and is 600 high again once the screen is
    // turned back.
    EXPECT_NEAR(shownSize(GUIManager::GetWindow<LowWindow>()).x, 857, 1);
    EXPECT_NEAR(shownSize(GUIManager::OpenWindow<HighWindow>()).y, 1000, 1);
    Screen::SetSize({1600, 900});
    EXPECT_NEAR(shownSize(GUIManager::GetWindow<HighWindow>()).y, 600, 1);
}

TEST_F(Window, ItsTitleFollowsTheLanguage) {
    Data("languages/en/sample.json", R"({ "sample": "Mill" })");
    Data("languages/ru/sample.json", R"({ "sample": "Мельница" })");
    StartGame(Scene(
        R"({ "use": "widgets/Window", "parts": ["LowWindow"], "set": { "title/label/LocalizedText.key": "sample" } })"));
    GUIManager::OpenWindow<LowWindow>();
    Settle();
    EXPECT_EQ(TextOf("title"), "Mill");
    Language::SwitchLanguage(LanguageCode::RU);
    EXPECT_EQ(TextOf("title"), "Мельница");
}

TEST_F(Window, AnOpenOneAtRestAllocatesNothing) {
    Start();
    middle->Open();
    // Gives the opening time to finish, as the count is meant for a window at rest.
    RunFor(5);
    EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);
}
