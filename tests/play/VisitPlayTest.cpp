/*
 * Visits other farms and checks that the player's own comes out unchanged. Farm turns the saved
 * profile into text, which is compared before and after he comes home by the shop button, by a
 * second visit or by a restart. During a visit the active player is the friend, while the current
 * one remains the owner, and Farm reads the latter. Bought gems and a dead server are the two
 * cases in which something has to reach him all the same.
 */
#include "core/language/Language.h"
#include "online/social/SocialManager.h"
#include "play/VisitingTest.h"
#include "services/bank/BankBundles.h"
#include "state/entities/EntityData.h"
#include "state/player/Player.h"

using testing::HasSubstr;

namespace {

class VisitPlay : public VisitingTest {
protected:
    // What would be lost or doubled: goods, orders, land, and everything that stands there.
    static std::string Farm() {
        // Saving comes first, so that the profile read next holds the state of this moment.
        Player::Current()->Save();
        const ProfileDictionary& profile = Player::GetLastLoadedProfile();
        std::string told;
        for (const char* section : {"it", "cq", "zn", "tut", "ac", "room"})
            told.append(ProfileText(profile, section)).append("\n");
        const std::string bigfoot = ToText(Kind("bigfoot").id);  // he may arrive at any time
        for (const JsonValue& entity : JsonObject::FromJson(ProfileText(profile, "en")).GetArray("e"))
            if (const std::string kind = entity["sId"].ToJson(); kind != bigfoot)
                told += Format("{0}:{1} ", entity["eId"].ToJson(), kind);
        return told;
    }
    static void Visit(SocialData& person) {
        Players::LoadFriend(person);
        Play("tap 800 450");  // on the veil
        Arrive();
        // Both are checked, since the comparisons of the own farm would mean nothing if the visit
        // had not taken place.
        ASSERT_EQ(Player::Active(), Players::ActiveOrLoading());
        ASSERT_NE(Player::Active(), Player::Current());
        Play("tap Greeting/look\nwait 1");
    }
};

}

TEST_F(VisitPlay, TheOwnFarmIsAsHeLeftItHoweverHeComesHome) {
    Launch(12);
    Play("tap MainDisplay/shop\ndrag Shop/flower_bed @7.5,6.5\nwait 1");
    const std::string before = Farm();
    // An entity is written as id:kind and a space. The colon and the space make this match the
    // whole kind and not a part of a longer number.
    EXPECT_THAT(before, HasSubstr(":937 "));

    Visit(*SocialManager::Bot());
    EXPECT_EQ(Player::Active()->Level(), 25);
    // Things that open a window at home must stay closed at a friend's.
    for (const char* thing : {"bakery", "cow_pasture", "grocery", "farmhouse", "delivery_yard", "post_desk"})
        Play(Format("look {0}\ntap {0}", thing));
    EXPECT_TRUE(TestInterface::OpenWindows().empty());
    Play("tap MainDisplay/silo\nwait 1\ntap Storage/wheat\nwait 1\ntap ItemHint/show\nwait 1");
    EXPECT_EQ(TextOf("FloatingMessage"), Language::Get("item_at_home"));
    EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre("UIStorage"));
    Owned<SocialData> second = ::Make<SocialData>();
    second->GamingId = 1;
    // Goes from one friend straight to the next, without coming home in between.
    Visit(*second);
    Play("tap MainDisplay/shop");
    Arrive();
    EXPECT_EQ(Farm(), before);

    Visit(*SocialManager::Bot());
    LeaveFor(5);
    EXPECT_EQ(Farm(), before);

    const double gems = Count("gems");
    Visit(*SocialManager::Bot());
    Play("buy gems_handful\ntap TestStore/buy\nwait 1\ntap money/gems\nwait 1\ntap Bank/list/Bundle\nwait 1\n"
         "tap TestStore/buy\nwait 1\ntap MainDisplay/shop");
    Arrive();
    // One purchase was made directly and one through the bank, both during the visit, so twice the
    // amount must be there at home.
    EXPECT_EQ(Count("gems"), gems + 2 * BankBundles::getByTag("gems_handful")->Amount()) << "both have waited for him";
}

TEST_F(VisitPlay, WithoutAServerHeStaysAndPlaysOn) {
    Launch(8);
    // Killed after the launch, so the game itself has loaded and just the visit fails.
    server.Kill();
    Players::LoadFriend(*SocialManager::Bot());
    // Loading also ends when it fails, so this returns although he never left.
    Arrive();
    TestInterface::Settle();
    EXPECT_EQ(TextOf("Dialog/elements"), Language::Get("frienderror"));
    Play("tap Dialog/buttons/Button\nwait 1\ntap MainDisplay/shop\nwait 1");
    // The shop opens as it does at home, which shows that he isn't stuck halfway.
    EXPECT_THAT(TestInterface::OpenWindows(), testing::ElementsAre("ShopWindow"));
}
