/*
 * Checks the one background that the windows share: its mode, its place in the drawing order, what
 * a tap on it closes and how it fades. The tests drive it by opening and closing windows with
 * different settings, from which it takes its mode and its place. Time matters in the tap and fade
 * tests, so they step through single frames.
 */
#include "ui/windows/WindowBackground.h"

#include "camera/ExShow.h"
#include "engine/system/Input.h"
#include "engine/ui/Image.h"
#include "ui/WindowSamples.h"
#include "ui/windows/GUIVignette.h"
#include "ui/windows/ShowHidePanel.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::IsEmpty;
using enum WindowSettings;

class Background : public WindowsTest {
protected:
    static SceneObject& Itself() { return WindowBackground::Instance()->GetObject(); }
    static int Mode() { return int(WindowBackground::Instance()->GetMode()); }
    // The window it lies beneath is its next sibling. If the background came last, at would throw.
    static std::string Carrier() { return Itself().Parent()->Children().at(Itself().SiblingIndex() + 1)->Name(); }
};

TEST_F(Background, ItsModeIsWhatTheOpenWindowsAskFor) {
    Start();
    const std::pair<WindowSettings, int> cases[] = {{Normal, 5},
                                                    {UseTransparentBack, 4},
                                                    {UseVignetteBack, 6},
                                                    {Popup, 0},
                                                    {HideDarkBack | UseVignetteBack, 2},
                                                    {Popup | StripesShadow, 32},
                                                    {Secondary | UseVignetteBack, 0}};
    for (auto [settings, mode] : cases) {
        high->SetSettings(settings);
        high->Open();
        EXPECT_EQ(Mode(), mode) << int(settings);
        high->Close();
        EXPECT_EQ(Mode(), 0);
    }
    low->Open();
    // low alone asks for 5; the popup's vignette adds the bit 2, which makes 7.
    high->SetSettings(Popup | UseVignetteBack);
    high->Open();
    EXPECT_EQ(Mode(), 7);
}

TEST_F(Background, ItLiesDirectlyBelowItsWindowWhereverItComesFrom) {
    Start();
    for (NotingWindow* window : {high, middle, low, middle, high, low}) {
        window->Open();
        EXPECT_EQ(Carrier(), window->GetObject().Name());
    }
    // A transparent back does not draw the background up to high, so it stays with low.
    high->SetSettings(NoCloseallOnOpen | UseTransparentBack);
    high->Open();
    EXPECT_EQ(Carrier(), "low");
    middle->SetSettings(NoCloseallOnOpen);
    middle->Open();
    EXPECT_EQ(Carrier(), "middle");
    middle->Close();
    EXPECT_EQ(Carrier(), "low");
}

TEST_F(Background, ATapOnItClosesTheHighestWindowThatHasABack) {
    Start();
    // Static, because a handler given as a template argument cannot capture a local variable.
    static int taps = 0;
    WindowBackground::OnClick.Add<[] { ++taps; }>();
    middle->Open();
    low->SetSettings(NoCloseallOnOpen), low->Open();
    high->SetSettings(Popup), high->Open();
    Settle();

    TapWidget("middle/title");
    EXPECT_EQ(taps, 0);
    // high is a popup without a back, so it is passed over and middle, the next below, closes.
    TapBackground();
    EXPECT_THAT(OpenWindows(), ElementsAre("LowWindow", "HighWindow"));
    TapBackground();
    // With low closed no window has a back any more, so this tap hits nothing and is not counted.
    TapBackground();
    EXPECT_THAT(OpenWindows(), ElementsAre("HighWindow"));
    EXPECT_EQ(taps, 2);
}

TEST_F(Background, ATapThatWasOnItsWayDoesNotCloseWhatHasComeByItself) {
    Start();
    auto tapBeside = [] {
        Input::Press({800, 898});
        Frames();
        Input::Release();
        Frames();
    };
    middle->Open();
    high->SetSettings(Popup), RunFor(0.8), high->Open();
    // Coming right after the popup, this tap changes nothing; 0.1 s later the same tap closes
    // middle.
    tapBeside();
    EXPECT_THAT(OpenWindows(), ElementsAre("MiddleWindow", "HighWindow"));
    RunFor(0.1);
    tapBeside();
    EXPECT_THAT(OpenWindows(), ElementsAre("HighWindow"));

    Input::Press({100, 100});
    Frames();
    // low opens between press and release, so this touch cannot have asked for it, and the tap
    // that follows at once is ignored.
    low->Open();
    Input::Release();
    Frames();
    tapBeside();
    EXPECT_THAT(OpenWindows(), ElementsAre("HighWindow", "LowWindow")) << "the finger was on its way to the map";
    low->Close();
    RunFor(1);
    // This tap is complete before low opens, so low counts as asked for and the next tap may close
    // it without a wait.
    Input::Press({100, 100});
    Frames();
    Input::Release();
    Frames();
    low->Open();
    tapBeside();
    EXPECT_THAT(OpenWindows(), ElementsAre("HighWindow")) << "he has asked for that one";
}

TEST_F(Background, ItFadesAndAHidingThatIsOvertakenNeverEnds) {
    Start();
    static int hidden = 0;
    SceneObject& solid = *Itself().FindChild("solid");
    solid.GetComponent<ShowHidePanel>()->OnHidden.Add<[] { ++hidden; }>();
    const Image& image = *solid.GetComponent<Image>();
    high->Open();
    Frames(3);
    float early = image.GetColor().a;
    RunFor(1);
    float full = image.GetColor().a;
    EXPECT_TRUE(0 < early && early < full && full < 1);

    high->Close();
    Frames(3);
    // Reopening three frames into the fade must cancel it, or OnHidden would still fire and the
    // image would go dark under an open window.
    high->Open();
    RunFor(1);
    EXPECT_EQ(image.GetColor().a, full);
    EXPECT_EQ(hidden, 0);

    high->Close();
    RunFor(1);
    EXPECT_FALSE(image.IsEnabled());
    EXPECT_EQ(hidden, 1);
}

TEST_F(Background, ShowingAnObjectClosesTheWindowsAndDarkensTheEdges) {
    Start();
    const Image& edges = *GUIVignette::Main()->GetComponent<Image>();
    high->SetSettings(ManualCloseOnly), high->Open();
    // Even a window that is ManualCloseOnly gives way when an object is shown. The edges stay dark
    // until the target is clicked and the fade has run.
    ExShow::ShowObject(nullptr, &Build("{}"));
    RunFor(0.3);
    EXPECT_THAT(OpenWindows(), IsEmpty());
    EXPECT_TRUE(edges.IsEnabled() && edges.GetColor().a > 0);
    ExShow::ClickTarget();
    RunFor(1);
    EXPECT_FALSE(edges.IsEnabled());
}
