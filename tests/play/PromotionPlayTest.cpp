/*
 * Plays the promotion feature against a local test server: first the icon on the main display,
 * then the window of banners. Each test launches the game, lets frames run until the router has
 * its data, and then reads textures and labels out of the widgets. Requests taken from the server
 * and links noted by the device tell what the game asked for and opened.
 */
#include "PlayTest.h"
#include "camera/GameCamera.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/RawImage.h"
#include "services/promotion/BannerRouter.h"
#include "services/promotion/UISuperFriendly.h"
#include "state/player/Player.h"
#include "support/TestInterface.h"
#include "support/TestServer.h"
#include "ui/windows/GUIManager.h"

namespace {

class PromotionPlay : public PlayTest {
protected:
    static SceneObject* Icon() { return FindWidget("MainDisplay/promotion/face"); }
    static bool IsIconHidden() { return !Icon(); }
    static const Texture* Picture(std::string_view path) { return WidgetAt<RawImage>(path).GetTexture(); }
    // In long frames, since the whole village runs.
    static bool Await(bool (*condition)(), double seconds) {
        // The condition is tried before each frame and once more after the last, so a change in
        // the final frame still counts. A wait of 20 seconds is about 200 frames.
        for (; seconds > 0 && !condition(); seconds -= 0.1) Frames(1, 0.1);
        return condition();
    }
    int TakeImageRequests() { return int(server.Take("/content/images/").size()); }

    TestServer server;
};

TEST_F(PromotionPlay, AnIconPopsUpNowAndThenAndLeadsToItsGame) {
    Launch(6);
    ASSERT_TRUE(Await(BannerRouter::Initialized, 20));
    // It waits while the player is being guided.
    GameCamera::Block(Player::Current(), GameCamera::Restrictions::Zoom);
    EXPECT_FALSE(Await([] { return !IsIconHidden(); }, 25));
    GameCamera::Unblock(Player::Current());

    // At least four icons are shown. If the picture changed in none of them, up to twenty are
    // tried.
    bool moved = false;
    // Chance chooses among them.
    for (size_t shown = 1; shown <= 4 || (!moved && shown <= 20); ++shown) {
        ASSERT_TRUE(Await([] { return !IsIconHidden(); }, 45)) << shown;
        RunFor(0.5);
        const Texture* first = Picture("promotion/face/image");
        ASSERT_TRUE(first);
        RunFor(0.3);
        moved |= Picture("promotion/face/image") != first;
        TapWidget("MainDisplay/promotion/face");
        // Links add up over the rounds, so the third icon has to bring the total to three. A tap
        // that opens none or two fails here.
        EXPECT_EQ(device.openedLinks.size(), shown);
        ASSERT_TRUE(Await(IsIconHidden, 10));
    }
    EXPECT_TRUE(moved) << "one of them is animated";
    EXPECT_THAT(device.openedLinks, testing::Each(testing::StartsWith(server.Address("/games/"))));
    EXPECT_EQ(TakeImageRequests(), 6);

    LeaveFor(60);
    EXPECT_TRUE(Await([] { return !IsIconHidden(); }, 30));
    // The count of six was taken away above, so zero means that the icon came back without a new
    // request.
    EXPECT_EQ(TakeImageRequests(), 0);
}

TEST_F(PromotionPlay, TheWindowShowsEachBannerUnderItsNameAndWithItsReward) {
    server.Fail(1, "/content/ANDROID/com.vostek.farmandtown/art3.json");
    Launch(6);
    auto open = [] {
        GUIManager::OpenWindow<UISuperFriendly>();
        TestInterface::Settle();
    };
    open();
    EXPECT_FALSE(FindWidget("Gifts/promotion"));
    TapWidget("Gifts/close");
    ASSERT_TRUE(Await([] { return BannerRouter::GetRandomIcon().promo && BannerRouter::Initialized(); }, 30));
    Frames(60, 0.1);

    open();
    std::set<std::pair<std::string, int>> seen;
    for (int i = 0; i < 30; ++i) {
        // Of several quick taps, only the last banner is to be seen.
        for (int taps = i % 3; taps-- > 0;) WidgetAt<Button>("Gifts/next").Click();
        // Even rounds go back and odd ones forward. Round 5, for example, makes two quick clicks
        // on next and then this tap.
        TapWidget(i % 2 ? "Gifts/next" : "Gifts/previous");
        ASSERT_TRUE(RunUntil([] { return Picture("banner/image"); }));
        RunFor(0.2);
        // The name is paired with one pixel's green value, so a banner shown under another's name
        // would add a fourth pair.
        seen.emplace(TextOf("banner/name"), Picture("banner/image")->Pixels().Row(300)[500].g);
    }
    EXPECT_EQ(seen.size(), 3u);
    EXPECT_EQ(TextOf("banner/rewards/ItemLabel"), "150");
    EXPECT_FALSE(FindWidget("banner/visit"));

    TapWidget("Gifts/banner");
    EXPECT_EQ(device.openedLinks.size(), 1u);
    const Ref<const Texture> last = Picture("banner/image");
    TapWidget("Gifts/close");
    TestInterface::Settle();
    EXPECT_FALSE(last);
}

}
