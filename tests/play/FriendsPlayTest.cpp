/*
 * Takes a player through the social side of the game in one session: logging in for a reward,
 * scrolling the list of friends, visiting one and returning. The gems are compared with the amount
 * at the start, so the reward must be paid once and survive the journey.
 */
#include "online/social/SocialManager.h"
#include "play/VisitingTest.h"
#include "state/player/Player.h"

namespace {

class FriendsPlay : public VisitingTest {};

}

TEST_F(FriendsPlay, HeLogsInTakesHisRewardVisitsAFriendAndComesHome) {
    Launch(8);
    const double gems = Count("gems");
    Play("tap MainDisplay/gifts\nwait 1\ntap friends/go\nwait 1\ntap TestNetwork/first\nwait 2\ntap friends/collect\n"
         "wait 1\ntap Gifts/close\nwait 1");
    EXPECT_EQ(Count("gems"), gems + 3);
    ASSERT_TRUE(RunUntil([] { return SocialManager::friends.size() == 7; }));

    // The list is dragged one way and back, so the row tapped afterwards has to be where it was.
    Play("tap MainDisplay/friends\nwait 2\ndrag Friends/Friend:5 Friends/Friend:1\nwait 1\ndrag Friends/Friend:1 Friends/Friend:5\n"
         "wait 1\ntap Friends/Friend:2");
    ASSERT_TRUE(RunUntil(Players::IsLoading, 20));
    Arrive();
    EXPECT_EQ(Player::Active()->GetObject().Name(), "Tom Straw");
    EXPECT_EQ(TextOf("Greeting/name") + " " + TextOf("Greeting/number"), "Tom Straw 8");
    Play("tap Greeting/look\nwait 1");
    EXPECT_EQ(TextOf("host/name"), "Tom Straw");
    EXPECT_FALSE(FindWidget("MainDisplay/gifts"));
    Play("tap MainDisplay/shop");
    Arrive();

    Play("tap MainDisplay/gifts\nwait 1");
    EXPECT_TRUE(FindWidget("friends/go"));
    EXPECT_EQ(TextOf("boxes/friends/title"), "Friends 1/3");
    EXPECT_EQ(Count("gems"), gems + 3);
    Play("tap friends/go\nwait 1");
    EXPECT_EQ(device.openedLinks.size(), 1u) << "the network has a page for the game";
    // Following the link completes the next step, but its reward still waits to be collected.
    EXPECT_TRUE(FindWidget("friends/collect"));
}
