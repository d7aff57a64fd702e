/*
 * Shows floating messages and samples them at chosen moments: how long they stay, when they fade,
 * what hides them and where they stand. Some tests use the game's own scene, others a small one
 * with a window and a button. Times are counted in simulated seconds, so the waits must fit the
 * duration asked for and the length of the fade.
 */
#include "core/Messages.h"
#include "engine/system/Input.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Group.h"
#include "support/GameTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "ui_widgets/messages/SoaringText.h"

namespace {

class FloatingMessageTest : public GameTest {
protected:
    // The fade lasts a whole second here, long enough for a test to look at a message in the
    // middle of it.
    void Start() {
        StartGame(TestInterface::Scene(R"({ "use": "widgets/Window", "parts": ["WindowBase"] })",
                                       R"({ "name": "ok", "use": "widgets/Button", "parts": ["ConfirmButton"],
                 "frame": { "pivot": [0, 1], "position": [200, -100] } })",
                                       R"({ "use": "ui/FloatingMessage", "soaringText": { "fadeTime": 1 } })"));
        TestInterface::Settle();
    }
    static bool IsShown() { return FindWidget("FloatingMessage/label"); }
    // A fading message shrinks, so a scale below 1 gives it away.
    static bool IsFading() { return WidgetAt("FloatingMessage/body").LocalScale().x < 1; }
};

TEST_F(FloatingMessageTest, TheGameShowsMessagesAndANewOneStartsOver) {
    StartGame();
    TestInterface::Settle();
    Messages::Show("first", 0);
    RunFor(0.3);
    ASSERT_TRUE(IsFading());
    // Arrives during the fade of the first message. Scale and opacity must both return to full, or
    // the new words would vanish with the old.
    SoaringText::Show(7, 2);
    RunFor(0.4);
    EXPECT_THAT(TextOf("FloatingMessage/label"), testing::HasSubstr("evel 7"));
    EXPECT_FALSE(IsFading());
    EXPECT_EQ(WidgetAt<Group>("FloatingMessage/body").Alpha(), 1);
    RunFor(2.3);
    EXPECT_FALSE(IsShown());
}

TEST_F(FloatingMessageTest, ItKeepsClearOfWhoSpeaks) {
    StartGame();
    TestInterface::Settle();
    UITutorialInterface::Show("Put it there!", {}, UITutorialInterface::TutorialPosition::TopLeft);
    RunFor(0.5);
    Messages::Show("This is no place for such a large thing", 5);
    Frames(2);
    const Rect words = WidgetAt<Frame>("FloatingMessage/label").ScreenRect();
    // Makes sure that the guide reaches into the columns of the message, as otherwise the two
    // could not overlap and the next check would prove nothing.
    ASSERT_GT(UITutorialInterface::Covered().Max().x, words.x);
    EXPECT_FALSE(UITutorialInterface::Covered().Overlaps(words));
}

TEST_F(FloatingMessageTest, ItLeavesAWindowsTitleAndCrossInSight) {
    Start();
    GUIManager::OpenWindow<WindowBase>();
    TestInterface::Settle();
    Messages::Show("There is nothing to be managed here", 5);
    Frames(2);
    const Rect plate = WidgetAt<Frame>("FloatingMessage/plate").ScreenRect();
    EXPECT_FALSE(plate.Overlaps(WidgetAt<Frame>("Window/title").ScreenRect()));
    EXPECT_FALSE(plate.Overlaps(WidgetAt<Frame>("Window/close").ScreenRect()));
}

TEST_F(FloatingMessageTest, ATouchCutsItShort) {
    Start();
    Messages::Show("words", 5);
    RunFor(0.3);
    Input::Press({100, 100});
    Frames(4);
    // The touch does not start the fade at once: four frames later the message is still whole, and
    // 0.2 seconds after that it shrinks.
    EXPECT_FALSE(IsFading());
    RunFor(0.2);
    EXPECT_TRUE(IsFading());
    // Changes the words without starting over, so the message is still gone a second later, long
    // before its five seconds are up.
    SoaringText::Instance()->UpdateText("other words");
    EXPECT_EQ(TextOf("FloatingMessage/label"), "other words");
    RunFor(1);
    EXPECT_FALSE(IsShown());
}

TEST_F(FloatingMessageTest, ARequestAConfirmationAndAWindowHideItAtOnce) {
    Start();
    const std::function<void()> causes[] = {Messages::Hide, [] { TapWidget("ok"); },
                                            [] { GUIManager::OpenWindow<WindowBase>(); }};
    for (const auto& cause : causes) {
        Messages::Show("words", 5);
        ASSERT_TRUE(IsShown());
        cause();
        // No frame runs after the cause, so the message must be gone when the call returns.
        EXPECT_FALSE(IsShown());
    }
}

TEST_F(FloatingMessageTest, AnAnchoredOneStandsAboveItsElementAndWraps) {
    Start();
    const Frame& element = WidgetAt<Frame>("ok");
    SoaringText::ShowAnchored("These are far too many words for a single line of half the width", 2, &element);
    Frames();
    const Rect plate = WidgetAt<Frame>("FloatingMessage/plate").ScreenRect();
    EXPECT_NEAR(plate.Center().x, element.ScreenRect().Center().x, 0.5);
    EXPECT_NEAR(plate.y, element.ScreenRect().Max().y + 20, 0.5);
    // The long text has to break into lines: the plate may not grow wider than 420, give or take
    // half a unit, and becomes higher instead.
    EXPECT_LE(plate.width, 420.5);
    EXPECT_GT(plate.height, 100);
}

}
