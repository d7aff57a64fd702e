/*
 * Plays through the reward boxes of UISuperFriendly: a friends quest of three steps and videos
 * that pay a gem each. Start writes the server settings, starts the player and opens the window;
 * tests call Open again after the state behind the boxes has changed. Box folds a title and its
 * button into one string, so that a single comparison checks progress and offer together. The
 * quest's stage decides what can still be collected, so it is also followed through saving, a
 * visit to a friend and damaged stored data.
 */
#include "core/language/Language.h"
#include "online/social/SocialManager.h"
#include "services/promotion/UISuperFriendly.h"
#include "support/PlayerTest.h"
#include "support/TestInterface.h"
#include "support/TestSocial.h"
#include "support/TestVideos.h"
#include "ui/windows/GUIManager.h"
#include "windows/reward_quests/FaceBookQuestController.h"

using testing::ElementsAre;

namespace {

class RewardQuests : public PlayerTest {
protected:
    void Start() {
        // Written before the player starts, so that the address is there from the beginning; the
        // second quest step opens it.
        Data("settings/ServerConfig.json", R"({ "forumURL": "https://group.test" })");
        StartPlayer(TestInterface::With(R"({ "use": "windows/Gifts" })"));
        TestInterface::Settle();
        Open();
    }
    static void Open() {
        // Closing first makes the window open anew even if it was already up.
        GUIManager::CloseAllWindows();
        TestInterface::Settle();
        GUIManager::OpenWindow<UISuperFriendly>();
        TestInterface::Settle();
    }
    // Its title and what its button offers.
    static std::string Box(std::string_view name) {
        // The first part found wins: title "Friends 0/3" with a visible go button gives "Friends
        // 0/3 go".
        for (const char* part : {"go", "collect", "done", "later"})
            if (FindWidget(Format("boxes/{0}/{1}", name, part)))
                return Format("{0} {1}", TextOf(Format("boxes/{0}/title", name)), part);
        return "hidden";
    }
    static void Press(std::string_view button) {
        TapWidget(Format("boxes/{0}", button));
        Frames(2);
    }
    static void SetFriends(int count) {
        // The list is static, so it is emptied first: nine and then ten friends make ten, not
        // nineteen.
        SocialManager::friends.clear();
        for (int i = 0; i < count; ++i) SocialManager::friends.push_back(Make<SocialData>());
    }
};

class SocialQuest : public RewardQuests {
protected:
    // A member, so the network exists before the test's body calls Start. Without it the friends
    // box stays hidden.
    TestSocial network;
};

}

TEST_F(SocialQuest, EachOfItsThreeStepsEarnsItsRewardOnce) {
    Start();
    EXPECT_EQ(Box("friends"), "Friends 0/3 go");
    Press("friends/go");
    EXPECT_EQ(Box("friends"), "Friends 0/3 collect");
    Press("friends/collect");
    // The gem count is glued on without a space: "go3" is the go button and 3 gems. Each step adds
    // 3, hence 6 and 9 below.
    EXPECT_EQ(Box("friends") + ToText(Count("gems")), "Friends 1/3 go3");
    EXPECT_EQ(TextOf("boxes/friends/description"), Language::Get("facebook_quest_stage2"));

    Press("friends/go");
    EXPECT_THAT(device.openedLinks, ElementsAre("https://group.test"));
    // The step is done but its reward not yet taken; that state has to outlive a reload.
    SaveAndReload();
    Open();
    Press("friends/collect");
    EXPECT_EQ(Box("friends") + ToText(Count("gems")), "Friends 2/3 go6");

    SetFriends(9);
    Press("friends/go");
    EXPECT_EQ(network.invitations.size(), 1u);
    SetFriends(10);
    Open();
    Press("friends/collect");
    EXPECT_EQ(Box("friends") + ToText(Count("gems")), "Friends 3/3 done9");
    EXPECT_EQ(TextOf("boxes/friends/description"), Language::Get("facebook_quest_stage3", 10));
}

// Or the player could take the rewards again.
TEST_F(SocialQuest, AVisitLeavesHisStageAlone) {
    Start();
    Press("friends/go");
    Press("friends/collect");
    // The friend's quest stands at stage 0 and the player's at 1, so a mix-up during the visit, or
    // in the save made there, would show.
    VisitFriend({{"cdt", R"({"fbquest":{"questStage":0,"rewardStage":1}})"}});
    Me().Save();
    EXPECT_EQ(FaceBookQuestController::QuestStage(), 1);
    ReturnHome();
    Open();
    EXPECT_EQ(Box("friends"), "Friends 1/3 go");
    // A stage too large ends at 3 and a negative one at 0; a number or null in place of the whole
    // quest also reads as 0.
    for (auto [stored, stage] : {std::pair{R"({"questStage":1e99})", 3}, {R"({"questStage":-4,"rewardStage":"?"})", 0},
                                 {"7", 0}, {"null", 0}}) {
        LoadWith({{"cdt", Format(R"({"fbquest":{0}})", stored)}});
        EXPECT_EQ(FaceBookQuestController::QuestStage(), stage) << stored;
    }
}

TEST_F(RewardQuests, EachVideoEarnsAGemUntilNoneIsLeft) {
    Start();
    EXPECT_EQ(Box("friends"), "hidden") << "there is no network";
    EXPECT_EQ(Box("offers"), "Offers later");
    TestVideos videos(2);
    Open();
    EXPECT_EQ(Box("video"), "Videos 0/2 later");
    videos.Load();
    Frames(2);
    EXPECT_EQ(Box("video"), "Videos 0/2 go") << "it has loaded before the player's eyes";
    Press("video/go");
    EXPECT_THAT(TestInterface::OpenWindows(), testing::IsEmpty());
    EXPECT_EQ(videos.PlayingTag(), "gift");
    // A video that was broken off pays nothing.
    videos.End(false);
    Frames(3);
    EXPECT_EQ(Count("gems"), 0);
    for (int watched = 1; watched <= 2; ++watched) {
        // Starting a video closes the window, so every round loads the next one and opens the
        // window again.
        videos.Load();
        Open();
        Press("video/go");
        videos.End(true);
        Frames(3);
        EXPECT_EQ(Count("gems"), watched);
    }
    Open();
    EXPECT_EQ(Box("video"), "Videos 2/2 done");
}
