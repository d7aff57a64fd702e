/*
 * Plays the films of the training window and checks that neither Back, a tap on the background nor
 * the button closes it too early, and that a harvest is counted. Each film is tried after another
 * one was skipped, since the window is used again and could keep a timer.
 */
#include "game_steps/dialogs/UITraningAnimation.h"
#include "support/GameTest.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"

namespace {

class TrainingWindow : public GameTest {
protected:
    void SetUp() override {
        StartGame(TestInterface::Scene(R"({ "use": "windows/Training" })"));
        TestInterface::Settle();
    }
    static UITraningAnimation& Window() { return *GUIManager::GetWindow<UITraningAnimation>(); }
};

TEST_F(TrainingWindow, NothingClosesItUntilItsFilmHasFreedTheButton) {
    using enum TraningAnimationEnum;
    struct Case {
        TraningAnimationEnum film;
        const char *title, *object;
        double seconds;
    };
    // The strokes' event comes before the timer would.
    for (Case each : {Case{sowing, "Sowing", "sowing", 3.4},
                      {swipe_snow, "Stroke your puppy", "strokes", 3.4},
                      {swipe_choc, "Rub off the ivy", "ivy", 3.6},
                      {harvesting, "Harvesting", "harvesting", 3.4}}) {
        SCOPED_TRACE(each.title);
        // A timer of a film that was skipped must not free the next one.
        Window().PlayAnim(sowing, true);
        // A timer left over from this film would fire a second ahead of the next film's own,
        // within the wait below.
        RunFor(1);
        TestInterface::PressBack();
        ASSERT_FALSE(Window().IsOpened());

        Window().PlayAnim(each.film, false);
        // For 3.4 seconds the button must still be dead at 3.1 and has to work at 3.35, after the
        // further 0.25.
        RunFor(each.seconds - 0.3);
        EXPECT_EQ(TextOf("Training/title"), each.title);
        EXPECT_EQ(FindWidget("Training/hand")->Parent()->Name(), each.object);
        TestInterface::PressBack();
        TestInterface::TapBackground();
        TapWidget("Training/ok");
        EXPECT_TRUE(Window().IsOpened());
        RunFor(0.25);
        TapWidget("Training/ok");
        EXPECT_FALSE(Window().IsOpened());
    }
}

TEST_F(TrainingWindow, TheHarvestCountsIntoTheSilo) {
    Window().PlayAnim(TraningAnimationEnum::harvesting, false);
    Frames(2);
    EXPECT_EQ(TextOf("Training/stock"), "0/50");
    RunFor(4);
    EXPECT_EQ(TextOf("Training/stock"), "8/50");
}

}
