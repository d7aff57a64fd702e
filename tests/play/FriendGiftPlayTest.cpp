/*
 * Visits a friend, opens the present that lies in his town, sends the thanks over the social
 * network and goes home. The value of the player's goods is taken before, after and once more
 * after a restart, so a present that is lost or given twice shows up.
 */
#include "online/friends/FriendsIcon.h"
#include "online/social/StandInSocialNetwork.h"
#include "play/VisitingTest.h"

using testing::AllOf, testing::ElementsAre, testing::HasSubstr;

namespace {

class FriendGiftPlay : public VisitingTest {};

}

TEST_F(FriendGiftPlay, HeOpensAPresentAndThanksForIt) {
    Launch(8);
    Play("tap MainDisplay/friends\nwait 1\ntap Friends/social\nwait 1\ntap TestNetwork/first\nwait 2\n"
         "tap Friends/Friend:2");
    ASSERT_TRUE(RunUntil(Players::IsLoading, 20));
    Arrive();
    // The present may be any of these four, and each raises the sum: 500 coins and 1 axe are 600,
    // a second axe makes 700.
    auto worth = [] { return Count("coins") + 100 * (Count("timber") + Count("brick") + Count("axe")); };
    const double before = worth();
    Play("tap Greeting/look\nwait 1\nlook FriendGift");
    // A mole may have come up before it.
    for (int taps = 0; taps < 3 && !FindWidget("TestNetwork/send"); ++taps) Play("tap FriendGift\nwait 3");
    Play("tap TestNetwork/send\nwait 1");
    const double after = worth();
    EXPECT_GT(after, before);
    EXPECT_THAT(Disk::Read(StandInSocialNetwork::PostsFile()).value_or(""),
                AllOf(HasSubstr(R"("to":"2001")"), HasSubstr("Thank you for the present!")));

    Play("tap MainDisplay/shop");
    Arrive();
    EXPECT_EQ(worth(), after);
    Play("tap MainDisplay/friends\nwait 1");
    std::vector<std::string> unmarked;
    // Only the friend whose present was opened may have lost his mark.
    for (const FriendsIcon* row : WidgetAt("Friends/list").GetComponentsBelow<FriendsIcon>())
        if (!row->GetObject().FindChild("face")->FindChild("gift")->IsActive())
            unmarked.push_back(row->MyFriend()->name);
    EXPECT_THAT(unmarked, ElementsAre("Tom Straw"));
    LeaveFor(5);
    EXPECT_EQ(worth(), after);
}
