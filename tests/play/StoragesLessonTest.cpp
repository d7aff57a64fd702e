/*
 * Plays a scripted lesson about the barn and the silo and checks when it begins, which touches it
 * blocks and what remains of it after a stay away. The fixture puts the script below in place of
 * the lessons' template before a test launches the game. The tests then raise the level with
 * CelebrateNextLevel, go through the dialogues with Guide/next, and use Save and LeaveFor to see
 * what was kept.
 */
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "play/PlayTest.h"
#include "state/entities/EntityBase.h"
#include "state/player/Player.h"
#include "support/TestInterface.h"
#include "support/TestLessons.h"
#include "support/WorldTouches.h"

namespace {

// Rosa shows the barn and the silo, on the way into level 5.
constexpr const char* Storages = R"({
  "tutorial": { "SavegameKey": "storages", "AutoStart": "Once" },
  "children": [
    { "name": "level", "tutorialConditionOnLevel": { "Level": 5, "WaitForAnimation": false } },
    { "name": "celebration", "tutorialConditionWindowOpened": { "WindowType": "UILevelUpInterface" } },
    { "name": "celebrated", "tutorialConditionWindowClosed": { "WindowType": "UILevelUpInterface" } },
    { "name": "saveLevel", "tutorialActionSave": {} },
    { "name": "begin", "tutorialActionConditionsEnd": {} },
    { "name": "onlyNext", "tutorialActionCtrl": { "AllowTargets": false, "AllowUITargets": false } },
    { "name": "giftsArrive", "tutorialActionWait": { "Seconds": 0.8 } },
    { "name": "intro", "tutorialStageDialog": { "Text": "lesson_storages_intro", "Position": "BottomLeft", "SpeakerObject": "rosa" } },

    { "name": "barn", "tutorialActionSetTarget": { "kinds": ["barn"] } },
    { "name": "toBarn", "tutorialActionCameraMove": { "WaitForAnimation": true } },
    { "name": "atBarn", "tutorialActionArrow": { "Side": [0, 1.1, 0] } },
    { "name": "rosaSpeaks", "tutorialActionClearTarget": {} },
    { "name": "ofBarn", "tutorialStageDialog": { "Text": "lesson_storages_barn", "Position": "BottomLeft", "SpeakerObject": "rosa" } },

    { "name": "silo", "tutorialActionSetTarget": { "kinds": ["silo"] } },
    { "name": "atSilo", "tutorialActionArrow": { "Side": [0, 1.1, 0] } },
    { "name": "toSilo", "tutorialActionCameraMove": { "WaitForAnimation": true } },
    { "name": "rosaAgain", "tutorialActionClearTarget": {} },
    { "name": "ofSilo", "tutorialStageDialog": { "Text": "lesson_storages_silo", "Position": "BottomLeft", "SpeakerObject": "rosa" } },

    { "name": "report", "tutorialActionSendStatisticEvent": { "eventName": "lesson_storages" } },
    { "name": "saveLesson", "tutorialActionSave": {} },
  ],
})";

class StoragesLesson : public PlayTest {
protected:
    // Has to be done before Launch, so that the game starts with lessons switched on and with this
    // script.
    void SetUp() override {
        TestLessons::arePlayed = true;
        Data("templates/tutorials/Lessons.json", Storages);
    }
    // Whether Rosa then speaks.
    static bool CelebrateNextLevel() {
        // The level is read once, and experience comes in lots of 50 until it differs, so no test
        // needs to know what a level costs. Taking the gifts closes the window, for which the
        // script waits; the last two seconds cover its own pause of 0.8.
        for (int level = Level(); Level() == level;) Play("give experience 50");
        Play("wait 4\ntap LevelUp/take\nwait 2");
        return FindWidget("Guide/next");
    }

    // Call it while a dialogue is open. The camera must stay where it was and no window may join
    // the tutorial's. Save refuses as long as the lesson runs, whereas the test sees it succeed
    // before and after.
    static void ExpectOtherTouchesToDoNothing() {
        const Vector3 centre = GameCamera::PointCamera();
        const float zoom = GameCamera::Instance()->GetZoom();
        WorldTouches::Tap(centre);
        WorldTouches::Drag(centre, centre + Vector3(3, 0, 0));
        WorldTouches::Pinch(centre, 0.5f);
        WorldTouches::Press(centre, WorldTouches::LongPressSeconds);
        WorldTouches::Release();
        TapWidget("MainDisplay/shop");
        TapWidget("Guide/line");
        RunFor(0.5);
        EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre("UITutorialInterface"));
        EXPECT_LT(glm::distance(GameCamera::PointCamera(), centre), 0.01f);
        EXPECT_EQ(GameCamera::Instance()->GetZoom(), zoom);
        EXPECT_FALSE(Player::Current()->Save());
    }
};

// The first celebration is for level 4 and brings no lesson, the second is for level 5.
TEST_F(StoragesLesson, ItWaitsForLevelFiveAndPlaysOnceByNextAlone) {
    Launch(3);
    EXPECT_FALSE(CelebrateNextLevel());
    EXPECT_TRUE(Player::Current()->Save());
    LeaveFor(60);
    ASSERT_TRUE(CelebrateNextLevel());
    for (const char* building : {"barn", "silo"}) {
        // The first tap ends the intro and the second the barn's dialogue. Four seconds let the
        // camera reach the building, which must then lie at the same place across the screen as
        // the arrow.
        Play("tap Guide/next\nwait 4");
        EXPECT_THAT(TextOf("Guide/line"), testing::HasSubstr(building));
        EXPECT_NEAR(CenterOf("FloatingArrow").x, 800, 20);
        EXPECT_NEAR(WorldTouches::ScreenPoint(NamedThings::Entity(building)->Position()).x, 800, 20);
        ExpectOtherTouchesToDoNothing();
    }
    Play("tap Guide/next\nwait 0.5");
    EXPECT_FALSE(FindWidget("FloatingArrow"));
    EXPECT_TRUE(Player::Current()->Save());
    Play("tap silo\nwait 1");
    EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre("UIStorage"));

    // The next celebration is for level 6. An unfinished lesson would start there, as the test
    // below shows, but this one was saved as played.
    LeaveFor(60);
    EXPECT_FALSE(CelebrateNextLevel());
}

// The script saves the level before its dialogues and the lesson after them. Leaving in between
// therefore keeps level 5, lifts the camera's restrictions and lets the lesson start again at
// level 6.
TEST_F(StoragesLesson, WhoLeavesInTheMiddleKeepsHisLevelAndMeetsItAfterTheNext) {
    Launch(4);
    ASSERT_TRUE(CelebrateNextLevel());
    LeaveFor(60);
    EXPECT_EQ(Level(), 5);
    EXPECT_EQ(GameCamera::GetRestrictions(), GameCamera::Restrictions::None);
    EXPECT_TRUE(CelebrateNextLevel());
}

}
