#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "play/PlayTest.h"
#include "state/entities/EntityBase.h"
#include "state/player/Player.h"
#include "support/TestInterface.h"
#include "support/WorldTouches.h"

namespace {

class StoragesLesson : public PlayTest {
protected:
    // Whether Rosa then speaks.
    static bool CelebrateNextLevel() {
        for (int level = Level(); Level() == level;) Play("give experience 50");
        Play("wait 4\ntap LevelUp/take\nwait 2");
        return FindWidget("Guide/next");
    }

    static void ExpectOtherTouchesToDoNothing() {
        const Vector3 centre = GameCamera::PointCamera();
        const float zoom = GameCamera::Instance()->GetZoom();
        WorldTouches::Tap(centre);
        WorldTouches::Drag(centre, centre + Vector3(3, 0, 0));
        WorldTouches::Pinch(centre, 0.5f);
        WorldTouches::Press(centre, 1.5);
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

TEST_F(StoragesLesson, ItWaitsForLevelFiveAndPlaysOnceByNextAlone) {
    Launch(3);
    EXPECT_FALSE(CelebrateNextLevel());
    EXPECT_TRUE(Player::Current()->Save());
    LeaveFor(60);
    ASSERT_TRUE(CelebrateNextLevel());
    for (const char* building : {"barn", "silo"}) {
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

    LeaveFor(60);
    EXPECT_FALSE(CelebrateNextLevel());
}

TEST_F(StoragesLesson, WhoLeavesInTheMiddleKeepsHisLevelAndMeetsItAfterTheNext) {
    Launch(4);
    ASSERT_TRUE(CelebrateNextLevel());
    LeaveFor(60);
    EXPECT_EQ(Level(), 5);
    EXPECT_EQ(GameCamera::GetRestrictions(), GameCamera::Restrictions::None);
    EXPECT_TRUE(CelebrateNextLevel());
}

}
