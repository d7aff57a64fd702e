/*
 * Starts the game from its first scene and watches the loading screen: its title, its bar, its
 * tips and how it leaves, also when no profile can be read. Launch writes a small game scene in
 * place of the real one, so that each test chooses what is loaded behind the screen. The
 * statistics are heard through NoteEvent, which gathers them as lines of text.
 */
#include "app/LoadingScreen.h"
#include "app/Startup.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Bar.h"
#include "services/statistics/Statistics.h"
#include "support/PlayerTest.h"
#include "support/TestInterface.h"

using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

std::vector<std::string> heard;

// Only the first piece of data is kept: LEVEL with "2" at level 2 becomes "LEVEL at 2: 2".
void NoteEvent(std::string_view name, int level, std::span<const std::string> data) {
    heard.push_back(Format("{0} at {1}{2}", name, level, data.empty() ? "" : ": " + data[0]));
}

class GameStart : public PlayerTest {
protected:
    // The text is pasted between the brackets of the children, so it may hold several, parted by
    // commas, or none.
    void Launch(std::string_view inGameScene = R"({ "use": "Players" })") {
        Data("scenes/Game.json", Format(R"({ "children": [ {0} ] })", inGameScene));
        StartEngine();
        Scenes::Load(Startup::FirstScene);
        Startup::AfterFirstScene();
    }
    static bool ScreenHasGone() { return !Scenes::Find<LoadingScreen>(); }
};

}

TEST_F(GameStart, TheScreenIsDrawnBeforeTheGameIsReadAndLeavesAfterTheLoad) {
    Statistics::OnEvent.Add<&NoteEvent>();
    Launch();
    Frames();
    EXPECT_FALSE(Player::Current());
    EXPECT_EQ(TextOf("LoadingScreen/title"), "Farm and Town");

    float reached = 0;
    ASSERT_TRUE(RunUntil(
        [&] {
            // This has to come first: once the screen has gone, there is no bar to ask.
            if (ScreenHasGone()) return true;
            float now = WidgetAt<Bar>("LoadingScreen/bar").Value();
            // The exchange stores the new value and hands back the former one, so the bar may rest
            // but never go back.
            EXPECT_GE(now, std::exchange(reached, now));
            return false;
        },
        1));
    EXPECT_EQ(reached, 1);
    EXPECT_TRUE(Me().Loaded());
    EXPECT_THAT(heard, ElementsAre("PRELOAD_STARTED at 0", "FIRST at 1",
                                   MatchesRegex(R"(PRELOAD_COMPLETED at 1: 0\.[0-9]{1,2}s)")));
}

TEST_F(GameStart, TheBarAdvancesWhileTheGameIsRead) {
    StartEngine();
    Scenes::Load(Startup::FirstScene);
    std::set<float> shown;
    for (int frames = 0; frames < 20 && !Scenes::IsLoaded(Startup::GameScene); ++frames) {
        Frames(1, 0.1);
        shown.insert(WidgetAt<Bar>("LoadingScreen/bar").Value());
    }
    EXPECT_TRUE(Player::Current());
    EXPECT_GE(shown.size(), 3u);
    // A set is sorted, so its last element is the furthest the bar came.
    EXPECT_THAT(*shown.rbegin(), testing::AllOf(testing::Gt(0.4f), testing::Le(0.8f)));
}

TEST_F(GameStart, TipsChangeWhileItWaits) {
    // Without Players in the scene, the test can stay on the loading screen for all its tips.
    Launch("");
    Frames();
    for (int i = 0; i < 20; ++i) {
        std::string tip = TextOf("LoadingScreen/tip");
        // One long frame of 7 leaves the tip standing, and 1.1 more has to change it.
        Frames(1, 7);
        EXPECT_EQ(TextOf("LoadingScreen/tip"), tip);
        Frames(1, 1.1);
        EXPECT_NE(TextOf("LoadingScreen/tip"), tip);
    }
}

TEST_F(GameStart, ThePlayerIsToldWhenNoProfileCanBeRead) {
    Preferences::SetText("data_0", "scribbles");
    // The comma after Players makes room for the interface with the dialog as a second child.
    Launch(R"({ "use": "Players" }, )" + TestInterface::With(R"({ "use": "windows/Dialog" })"));
    EXPECT_TRUE(RunUntil(ScreenHasGone, 1));
    EXPECT_TRUE(TookOneError("No stored profile can be read"));
    RunFor(1);
    EXPECT_EQ(TextOf("Dialog/title"), "Your farm didn’t load");
}

TEST_F(GameStart, StatisticsHearOfLoginsAndLevelsButNotOfVisits) {
    StartPlayer();
    Statistics::OnEvent.Add<&NoteEvent>();
    Me().SetLevel(2);
    VisitFriend({{"lvl", "30"}}).SetLevel(31);
    EXPECT_EQ(Statistics::PlayerLevel(), 2);
    ReturnHome();
    // Set back to 0, so that the 2 in the login's line can only come from the restart.
    Statistics::SetPlayerLevel(0);
    Restart();
    EXPECT_THAT(heard, ElementsAre("LEVEL at 2: 2", "LOGIN at 2"));
}
