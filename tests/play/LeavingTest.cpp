/*
 * Checks what the back key does in each situation, reading the result from the open windows, the
 * map's drag state and a counter of how often the app went to the background. The steps of the
 * test build on each other: the counter runs on from 0 to 2, and the banner that arrives midway
 * changes what back does.
 */
#include "online/social/SocialManager.h"
#include "play/VisitingTest.h"
#include "services/promotion/BannerRouter.h"
#include "state/player/Player.h"
#include "world/map/Map.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Leaving : public VisitingTest {
protected:
    static std::vector<std::string> OpenAfterBack() {
        TestInterface::PressBack();
        TestInterface::Settle();
        return TestInterface::OpenWindows();
    }
};

}

TEST_F(Leaving, TheBackKeyClosesThenLeadsHomeThenAsks) {
    server.Fail(1, "/content/ANDROID/com.vostek.farmandtown/art3.json");
    Launch(8);
    Play("down field\nwait 2.2\nup\nwait 0.5");
    ASSERT_TRUE(Map::IsDragging());
    EXPECT_THAT(OpenAfterBack(), IsEmpty());
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_EQ(device.timesSentToBackground, 0);
    // No banner is there yet.
    EXPECT_THAT(OpenAfterBack(), IsEmpty());
    EXPECT_EQ(device.timesSentToBackground, 1);

    // With a promo at hand, back opens QuitWindow instead of leaving at once, and a second back
    // closes it without raising the counter.
    ASSERT_TRUE(RunUntil([] { return BannerRouter::Initialized() && BannerRouter::GetRandomBanner().promo; }, 60));
    EXPECT_THAT(OpenAfterBack(), ElementsAre("QuitWindow"));
    EXPECT_THAT(OpenAfterBack(), IsEmpty());
    EXPECT_EQ(device.timesSentToBackground, 1);
    OpenAfterBack();
    Play("tap Quit/leave");
    EXPECT_EQ(device.timesSentToBackground, 2);
    Play("tap Quit/offers\nwait 1");
    EXPECT_TRUE(FindWidget("TestOffers/do"));
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    Play("tap TestOffers/close\nwait 1");

    Players::LoadFriend(*SocialManager::Bot());
    TestInterface::PressBack();
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty()) << "on his way";
    Arrive();
    EXPECT_THAT(OpenAfterBack(), IsEmpty()) << "the greeting";
    EXPECT_FALSE(Players::IsLoading());
    // The back press before this one only dismissed the greeting; this one starts the journey
    // home.
    TestInterface::PressBack();
    ASSERT_TRUE(Players::IsLoading());
    Arrive();
    EXPECT_EQ(Player::Active(), Player::Current());
    EXPECT_EQ(device.timesSentToBackground, 2);
}
