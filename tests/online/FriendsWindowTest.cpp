#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "online/RemoteTest.h"
#include "online/friends/FriendsIcon.h"
#include "online/friends/UIFriendsInterface.h"
#include "online/profiles/Players.h"
#include "online/social/SocialManager.h"
#include "presentation/switching/Materials.h"
#include "support/TestCloud.h"
#include "support/TestInterface.h"
#include "ui/windows/GUIManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class FriendsWindow : public RemoteTest {
protected:
    // Level 7 is the lowest at which the window opens. The list is cleared because it is static
    // and would otherwise carry friends over from before.
    void Start(int level = 7) {
        StartEngine();
        StartPlayer(TestInterface::With(
            R"({ "use": "windows/Friends" }, { "use": "windows/Greeting" }, { "use": "windows/Dialog" })",
            R"({ "use": "friends/VisitPanel" })", R"({ "use": "ui/FloatingMessage" })"));
        TestInterface::Settle();
        Me().SetLevel(level);
        SocialManager::friends.clear();
    }
    static SocialData& Add(std::string_view id, std::string_view name = "") {
        SocialData& person = *SocialManager::friends.emplace_back(Make<SocialData>());
        person.SetId(id);
        person.name = name.empty() ? id : name;
        return person;
    }
    SocialData& AddNeighbour(std::string_view id, int level) {
        TestCloud::Put(server, id, {{"lvl", ToText(level)}}, level);
        return Add(id);
    }
    static void Open() {
        UIFriendsInterface::Show();
        TestInterface::Settle();
    }
    // A friend has a row here only while one is showing him. Throwing names the friend who is
    // missing, where a null pointer would bring the test down without a word.
    static FriendsIcon* RowOf(std::string_view id) {
        for (FriendsIcon* icon : WidgetAt("Friends/list").GetComponentsBelow<FriendsIcon>())
            if (icon->MyFriend() && icon->MyFriend()->id() == id) return icon;
        throw std::runtime_error(Format("{0} has no row", id));
    }
    static bool IsLoading(std::string_view id) {
        return RowOf(id)->GetObject().FindChild("face")->FindChild("waiting")->IsActive();
    }
    // Compares addresses: grey rows share the one material that Materials hands out, so its
    // identity is enough.
    static bool IsGrey(std::string_view id) {
        Material* shown = &RowOf(id)->GetObject().GetComponentBelow<RawImage>(true)->GetMaterial();
        return shown == Materials::Get(MaterialType::Grayscale);
    }
    static void TapOn(std::string_view id) { TapWidget(RowOf(id)->GetObject()); }
    // Of whom the server was asked whether he has a profile.
    std::vector<std::string> Asked() {
        // Take also empties the server's record, so a second call reports what came since the
        // first, in the order of arrival.
        std::vector<std::string> ids;
        for (const TestServer::Request& request : server.Take(TestCloud::Path))
            if (request.fields.Get("mode", "") == "PROFILE") ids.push_back(request.fields.Get("userID", ""));
        return ids;
    }
    static bool Arrives() {
        return RunUntil([] { return !Players::IsLoading(); }, 20);
    }
};

}

TEST_F(FriendsWindow, EachFriendIsAskedAboutOnceADayAndAgainWithoutAnAnswer) {
    Start();
    constexpr int64_t day = 86400;
    const int64_t now = Clocks::Time();
    // A minute on either side of the limit: asked 86460 seconds ago he is due again, asked 86340
    // seconds ago he is not.
    AddNeighbour("long ago", 3).lastLoadTime = now - day - 60;
    AddNeighbour("today", 3).lastLoadTime = now - day + 60;
    AddNeighbour("unanswered", 3);
    Add("without a farm");
    server.Take();
    // Hits the first request, which is the one about "long ago". His time therefore stays as it
    // was and he is asked about again at the next opening.
    server.Fail(1, TestCloud::Path);
    Open();
    auto isDone = [&] { return SocialManager::FindFriend("unanswered")->lastLoadTime > 0; };
    ASSERT_TRUE(RunUntil(isDone));
    RunFor(1);
    EXPECT_THAT(Asked(), ElementsAre("long ago", "unanswered", "without a farm"));
    EXPECT_EQ(SocialManager::FindFriend("long ago")->lastLoadTime, now - day - 60) << "the server had failed";

    GUIManager::CloseAllWindows();
    Open();
    RunFor(1);
    EXPECT_THAT(Asked(), ElementsAre("long ago", "without a farm"));
    EXPECT_GE(SocialManager::FindFriend("long ago")->lastLoadTime, now);

    // A load replaces the records while the list is walked.
    GUIManager::CloseAllWindows();
    Skip(day + 1);
    server.Hang(1, TestCloud::Path);
    Open();
    ASSERT_TRUE(RunUntil([&] { return server.Hanging() == 1; }));
    // The records go while a request about one of them is still hanging. The walk through the list
    // must survive that without an error.
    SocialManager::friends.clear();
    Add("new");
    server.Behave();
    Frames(31, 1);
    EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(FriendsWindow, ATapVisitsHimWhoGreetsThePlayer) {
    Start();
    AddNeighbour("Tom", 9).lastLoadTime = Clocks::Time();
    Open();
    // This request stands before Tom's, so his tap has to wait its turn, and the window is closed
    // meanwhile to show that the tap still counts.
    server.Hang(1, TestCloud::Path);
    SocialManager::DownLoadProfile(Add("asked for before him"));
    TapOn("Tom");
    EXPECT_TRUE(IsGrey("Tom"));
    GUIManager::CloseAllWindows();
    // One frame of eleven seconds, after which the hanging request no longer holds up Tom's.
    Frames(1, 11);
    ASSERT_TRUE(RunUntil([] { return Players::IsLoading(); }));
    ASSERT_TRUE(Arrives());
    TestInterface::Settle();
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UILikeInterface"));
    EXPECT_EQ(TextOf("Greeting/name") + " " + TextOf("Greeting/number"), "Tom 9");
    EXPECT_EQ(TextOf("VisitPanel/name") + " " + TextOf("VisitPanel/number"), "Tom 9");

    Players::ReturnHome();
    ASSERT_TRUE(Arrives());
    TestInterface::Settle();
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_FALSE(FindWidget("VisitPanel/plate"));
}

TEST_F(FriendsWindow, ARequestThatFailsGivesTheRowBackAndSaysSo) {
    Start();
    // The fresh time keeps the opening from asking about him, which leaves the hanging requests to
    // the tap.
    Add("Tom").lastLoadTime = Clocks::Time();
    Open();
    server.Hang(9, TestCloud::Path);
    TapOn("Tom");
    EXPECT_TRUE(IsLoading("Tom"));
    TapOn("Tom");
    EXPECT_EQ(TextOf("FloatingMessage"), Language::Get("friendLoading"));
    // Half-second steps for at most 40 * 0.5 = 20 seconds. The loop ends within a step of the
    // row's release, so the message is read right after it appears.
    for (int i = 0; i < 40 && IsLoading("Tom"); ++i) Frames(1, 0.5);
    EXPECT_FALSE(IsLoading("Tom"));
    EXPECT_EQ(TextOf("FloatingMessage"), Language::Get("friend_no_answer"));
    EXPECT_FALSE(Players::IsLoading());
}

TEST_F(FriendsWindow, WhoeverCanBeVisitedIsNotGrey) {
    Start();
    AddNeighbour("Tom", 9);
    Add("gone");
    Open();
    // Grey means that the server was asked and knew no farm. Not having asked yet must not look
    // the same.
    EXPECT_FALSE(IsGrey("Tom") || IsGrey("gone")) << "nobody has been asked for yet";
    for (std::string_view id : {"Tom", "gone"}) SocialManager::DownLoadProfile(*SocialManager::FindFriend(id));
    RunFor(1);
    GUIManager::CloseAllWindows();
    Open();
    EXPECT_FALSE(IsGrey("Tom"));
    EXPECT_TRUE(IsGrey("gone"));
}

TEST_F(FriendsWindow, RowsServeOtherFriendsWhileTheyScroll) {
    Start();
    for (int i = 0; i < 200; ++i) Add(Format("{0}", i)).lastLoadTime = Clocks::Time();
    SocialManager::friends.front()->SetPhoto(Make<Texture>(Bitmap({8, 8}, {255, 0, 0, 255})));
    Open();
    // Rows are made for what is in view and not for each friend: 200 friends have to manage with
    // fewer than 14.
    EXPECT_LT(WidgetAt("Friends/list").GetComponentsBelow<FriendsIcon>(true).size(), 14u);

    // The photo was asked for by the row that now shows another friend.
    FriendsIcon& row = *RowOf("0");
    row.Init(*SocialManager::friends.front());
    // The names run from 0 to 199, so the last friend is "199". He has no photo, and the one meant
    // for "0" must not appear beside his name.
    row.Init(*SocialManager::friends.back());
    RunFor(1);
    EXPECT_EQ(TextOf("Friends/face/name"), "199");
    EXPECT_FALSE(row.GetObject().GetComponentBelow<RawImage>());

    // What is answered late leads to him who was tapped.
    SocialData& tapped = AddNeighbour("tapped", 5);
    row.Init(tapped);
    TapWidget(row.GetObject());
    row.Init(*SocialManager::friends.back());
    row.Init(*SocialManager::friends.front());
    ASSERT_TRUE(RunUntil([] { return Players::IsLoading(); }));
    ASSERT_TRUE(Arrives());
    EXPECT_EQ(Player::Active()->UserId(), "tapped");
}

TEST_F(FriendsWindow, LongNamesAreCutAtTheirFirstSpace) {
    Start();
    Open();
    Add("x").lastLoadTime = Clocks::Time();
    Open();
    UIFriendsInterface& window = *GUIManager::GetWindow<UIFriendsInterface>();
    window.Init();
    Frames(2);
    // Up to 12 letters a name stays whole, as "Ann B Carter" does. The last one has 13 and is cut
    // at its space, while "Thirteensigns", just as long, has no space to cut at. Letters count and
    // not bytes: "Маша Пчёлка" has 11 letters in 21 bytes and is kept.
    for (auto [whole, shown] : {std::pair{"Ferdinand Featherstonehaugh", "Ferdinand"},
                                {"Elevensigns", "Elevensigns"},
                                {"Thirteensigns", "Thirteensigns"},
                                {"Ann B Carter", "Ann B Carter"},
                                {"Маша Пчёлка", "Маша Пчёлка"},
                                {"Маша Пчёлкина", "Маша"}}) {
        SocialManager::friends.front()->name = whole;
        RowOf("x")->SetName(*SocialManager::friends.front());
        EXPECT_EQ(TextOf("Friends/face/name"), shown);
    }
}

TEST_F(FriendsWindow, BelowItsLevelItStaysShut) {
    // One level short of the 7 that the message names.
    Start(6);
    UIFriendsInterface::Show();
    Frames(2);
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_EQ(TextOf("FloatingMessage"), Language::Get("Level_needed", 7));
}
