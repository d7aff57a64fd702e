/*
 * Plays the login to a social network from the level-up window and what follows from it: friends,
 * a post, a profile on the server, and the offer of a farm stored under the same account. Both
 * tests launch at level 7 and go through LogIn, which returns once the player has the id 1001. The
 * server is a member of the fixture, so it exists before Launch and until the test body has ended.
 */
#include "core/language/Language.h"
#include "online/social/SocialManager.h"
#include "online/social/StandInSocialNetwork.h"
#include "play/PlayTest.h"
#include "support/TestCloud.h"
#include "windows/level_up/UILevelUpInterface.h"

using testing::HasSubstr;

namespace {

class Login : public PlayTest {
protected:
    static void LogIn() {
        UILevelUpInterface::Show();
        // The first attempt is cancelled on purpose: the button has to work again afterwards.
        Play("tap LevelUp/logIn\ntap TestNetwork/cancel\ntap LevelUp/logIn\ntap TestNetwork/first");
        ASSERT_TRUE(RunUntil([] { return Player::Current()->UserId() == "1001"; }));
    }
    static bool FriendsHaveProfileIds() {
        // Not all friends get a profile id: four do, out of the seven that the first test counts.
        return std::ranges::count_if(SocialManager::friends, [](auto& person) { return person->ProfileId > 0; }) == 4;
    }

    TestServer server;
};

// The handler is passed as a template argument and can't capture, so the flag lives outside the
// test.
bool isTransferred = false;
void NoteTransfer() { isTransferred = true; }

}

TEST_F(Login, HeLogsInAtALevelUpPostsAndKeepsHisFriends) {
    Launch(7);
    LogIn();
    ASSERT_TRUE(RunUntil(FriendsHaveProfileIds));
    Play("tap LevelUp/take\ntap TestNetwork/send");
    EXPECT_THAT(Disk::Read(StandInSocialNetwork::PostsFile()).value_or(""), HasSubstr("Level 7!"));
    EXPECT_THAT(server.Tell("profiles").ToJson(), HasSubstr(R"("sid":"1001")"));
    SocialManager::DownLoadProfile(*SocialManager::FindFriend("2002"));
    EXPECT_TRUE(RunUntil([] { return SocialManager::FindFriend("2002")->level == 12; }));

    // From here on nothing can come from the server, so the friends and their ids must have
    // survived on the device.
    server.Kill();
    LeaveFor(600);
    EXPECT_TRUE(SocialManager::facebookLoggedIn());
    EXPECT_EQ(SocialManager::friends.size(), 7u);
    EXPECT_TRUE(FriendsHaveProfileIds());
    EXPECT_EQ(SocialManager::FindFriend("2002")->name, "Маша Пчёлкина");
}

TEST_F(Login, TheAccountsFarmIsOfferedOnAnotherDevice) {
    Launch(7);
    Player::Current()->Save();
    ProfileDictionary higher = Player::GetLastLoadedProfile();
    higher[ProfileKey::Level] = "9";
    higher[ProfileKey::Device] = "another device";
    // The stored farm has to be there before LogIn, under the id that LogIn waits for. It differs
    // from the current one by its level, 9 against 7, and its device.
    TestCloud::Put(server, "1001", higher, 9);
    SocialManager::OnOldGamingFound.Add<&NoteTransfer>();
    LogIn();
    // It is also brought to his other farms, which he learns when he has decided about this one.
    ASSERT_TRUE(RunUntil([] { return isTransferred; }));
    RunFor(1);
    auto isAsked = [](std::string_view words) {
        return RunUntil([=] {
            return FindWidget("Dialog/elements") && TextOf("Dialog/elements").find(words) != std::string::npos;
        });
    };
    ASSERT_TRUE(isAsked("Level 9"));
    Play("tap Dialog/buttons/Button");
    ASSERT_TRUE(isAsked("replace your current farm"));
    EXPECT_EQ(Level(), 9);
    Play("tap TestNetwork/cancel\nwait 1\ntap Dialog/buttons/Button");
    ASSERT_TRUE(isAsked(Language::Get("transfer_available")));
    Play("tap Dialog/buttons/RedButton");
    EXPECT_TRUE(RunUntil([] { return FindWidget("Profiles"); }));
}
