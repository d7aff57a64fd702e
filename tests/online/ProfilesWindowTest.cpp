/*
 * Plays through the profiles window with a simulated interface and a test server, and checks what
 * the player sees, which requests go out and what stays on the device. Each test calls Start for
 * the engine, the player and the windows; Upload then gives the server a farm to list, and Open
 * waits for that list before it taps a tab. Answer replies to a dialog and waits until the change
 * behind it is over. TakeModes empties the record of requests, so a test calls it right before the
 * step it wants to measure.
 */
#include "core/language/Language.h"
#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "engine/system/Disk.h"
#include "engine/system/Preferences.h"
#include "engine/ui/Text.h"
#include "online/RemoteTest.h"
#include "online/profiles/Players.h"
#include "online/profiles/UIProfilePanel.h"
#include "online/profiles/UIProfilesMenu.h"
#include "online/profiles/UISavePanel.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteData.h"
#include "online/social/SocialManager.h"
#include "services/store/IAPWrapper.h"
#include "state/profile/PlayerProfile.h"
#include "support/TestCloud.h"
#include "support/TestInterface.h"
#include "support/TestSocial.h"
#include "ui/windows/GUIManager.h"

using testing::ElementsAre;
using testing::HasSubstr;

// Its payments come when the test says so.
class LateStore : public IAPWrapper {
    OBJECT(LateStore, IAPWrapper)
public:
    static inline Ref<LateStore> instance;
    // Shared by the whole test program and not reset by Start, so another test that confirms a
    // payment must set it back to 0 before counting.
    static inline int confirmed = 0;
    void OnWake() override { instance = this; }
    // Hands a paid purchase to the base class as a store would report it. The count goes up when
    // the receiving side confirms, which shows the test that the payment was accepted.
    void Deliver(std::string sku) {
        Receive({.sku = std::move(sku), .key = "1", .record = {}, .confirm = Callback<>([] { ++confirmed; })});
    }
    void Buy(std::string_view) override {}
    void ReInitWrapper(Callback<>) override {}
};
FIELDS(LateStore)

namespace {

class ProfilesWindow : public RemoteTest {
protected:
    // The extra text is appended as it is to the text that With builds, so it has to begin with
    // its own comma.
    void Start(std::string_view more = "") {
        StartEngine();
        StartPlayer(TestInterface::With(R"({ "use": "windows/Profiles" }, { "use": "windows/Dialog" })", "",
                                        R"({ "use": "ui/FloatingMessage" })") +
                    std::string(more));
        TestInterface::Settle();
    }
    // Saves on the device and then on the server; a result of 0 means that the server took
    // nothing. A failed ASSERT leaves this helper only, and the test goes on.
    static void Upload() {
        Me().Save();
        ASSERT_GT(Finish(RemoteData::Current()->Save(true)), 0);
    }
    // On that page, with the list there.
    static void Open(std::string_view page) {
        UIProfilesMenu::Show();
        ASSERT_TRUE(RunUntil([] { return !UIProfilesMenu::Instanse()->Profiles().empty(); }));
        TestInterface::Settle();
        TapWidget(Format("tabs/{0}", page));
        TestInterface::Settle();
    }
    // Takes the key of the question, not its text, and compares it with the dialog before the tap,
    // so a wrong dialog is reported.
    static void Answer(std::string_view question, std::string_view button) {
        TestInterface::Settle();
        EXPECT_EQ(TextOf("Dialog/elements"), Language::Get(question));
        TapWidget(Format("Dialog/buttons/{0}", button));
        RunUntil([] { return !IsBusy(); });
        Frames(2);
    }
    static bool IsBusy() { return GUIManager::Instance()->GetObject().FindChild("Veil"); }
    static std::string Toast() { return TextOf("FloatingMessage"); }
};

// The comma does two things in one return: it sets allowed to false through the reference and
// gives back the text as the result.
std::string ForbidSaving(bool& allowed) { return allowed = false, "Lesson"; }

}

TEST_F(ProfilesWindow, HeGoesOnInANewProfileBeginsAnewSwitchesBackAndDeletes) {
    Start();
    Give("coins", 1500);
    Give("gems", 20);
    Upload();
    const int first = Remote::VostekProfileId();

    Open("library");
    EXPECT_EQ(TextOf("libraryPage/number"), ToText(first));
    EXPECT_TRUE(FindWidget("libraryPage/inUse"));
    TapWidget("libraryPage/fold");
    Frames(3);
    EXPECT_EQ(TextOf("saves/stats/level") + " " + TextOf("saves/stats/coins") + " " + TextOf("saves/stats/gems"),
              "1 1500 20");
    EXPECT_THAT(TextOf("saves/date"), HasSubstr(" GMT +0"));
    TapWidget("libraryPage/create");
    // Blue carries the farm over into a new profile: another id, still 1500 coins. Red, used
    // further down, begins from nothing, so the coins fall to 0.
    Answer("new_profile_ask", "BlueButton");
    EXPECT_NE(Remote::VostekProfileId(), first);
    EXPECT_EQ(Count("coins"), 1500);
    EXPECT_EQ(JsonObject::FromJson(ProfileText(Player::GetLastLoadedProfile(), "rm")).Get("profile", 0),
              Remote::VostekProfileId());
    ASSERT_TRUE(RunUntil([] { return RemoteData::Current()->LastSaveId() == 3; })) << "both as they are now";

    Open("library");
    TapWidget("libraryPage/create");
    TakeModes();
    Answer("new_profile_ask", "RedButton");
    // Modes 4 and 14 are Save and CreateNewProfile: the farm he leaves goes up before the new one
    // is made.
    EXPECT_THAT(TakeModes(), testing::StartsWith("4 14")) << "It is uploaded as it is now";
    EXPECT_EQ(Count("coins"), 0);
    Upload();

    Open("library");
    EXPECT_EQ(UIProfilesMenu::Instanse()->Profiles().size(), 3u);
    TapWidget("libraryPage/fold");
    Frames(3);
    TapWidget("libraryPage/saves/play");
    // Earned after the last Upload, so the 7 found later in the profile he left shows that the
    // switch saved it.
    Give("coins", 7);
    const int left = Remote::VostekProfileId();
    TakeModes();
    Answer("profile_switch", "RedButton");
    // Mode 5 is Load and comes before the save here, the reverse of a new game.
    EXPECT_THAT(TakeModes(), testing::StartsWith("5 4")) << "The upload may push out what he chose";
    EXPECT_EQ(Remote::VostekProfileId(), first);
    EXPECT_EQ(Count("coins"), 1500);
    EXPECT_TRUE(TestInterface::OpenWindows().empty());

    Open("info");
    EXPECT_EQ(std::ranges::find(UIProfilesMenu::Instanse()->Profiles(), left, &Profile::id)->LastSave()->coin, "7");
    EXPECT_EQ(TextOf("infoPage/number"), ToText(first));
    TapWidget("infoPage/delete");
    Answer("profile_del", "RedButton");
    Open("library");
    EXPECT_EQ(UIProfilesMenu::Instanse()->Profiles().size(), 2u);
    EXPECT_FALSE(FindWidget("libraryPage/inUse"));
}

TEST_F(ProfilesWindow, HeStaysWhereHisFarmCannotBeKeptAndLearnsWhy) {
    Start();
    Upload();
    const int first = Remote::VostekProfileId();
    Open("library");
    // A copy, since a later listing may refill the window's vector while all six rounds still need
    // this profile.
    const Profile own = UIProfilesMenu::Instanse()->Profiles().at(0);
    for (bool isReachable : {true, false})
        for (std::string_view choice : {"new game", "go on", "switch"}) {
            if (choice == "switch") UIProfilesMenu::SwitchToProfile(own, *own.LastSave());
            else UIProfilesMenu::CreateNewProfile();
            // Either obstacle must stop the change: saving is forbidden while the server answers,
            // or the server fails while saving is allowed.
            if (isReachable) Player::CanSave.Add<&ForbidSaving>();
            else server.Fail(9);
            Answer(choice == "switch" ? "profile_switch" : "new_profile_ask",
                   choice == "go on" ? "BlueButton" : "RedButton");
            EXPECT_EQ(Toast(), Language::Get(isReachable ? "visit_not_saved" : "profiles_unreachable")) << choice;
            EXPECT_EQ(Remote::VostekProfileId(), first);
            // Both are undone whichever was set, so the next round meets one obstacle only.
            Player::CanSave.Remove<&ForbidSaving>();
            server.Behave();
        }
}

TEST_F(ProfilesWindow, AFarmThatDidNotLoadIsLeftBehindOnTheDeviceAndNeverUploaded) {
    Start();
    Upload();
    Open("home");
    const Profile own = UIProfilesMenu::Instanse()->Profiles().at(0);
    GUIManager::CloseAllWindows();
    ProfileDictionary damaged = Player::GetLastLoadedProfile();
    // Only this value is broken, as a lone brace is unfinished JSON; ToStoredText still writes the
    // usual text around it.
    damaged["it"] = "{";
    const std::string stored = PlayerProfile::ToStoredText(damaged);
    for (std::string_view choice : {"new_profile_unloaded", "profile_switch_unloaded"}) {
        Preferences::SetText("data_0", stored);
        Preferences::Save();
        Await(Me().Load());
        EXPECT_FALSE(TakeErrors().empty());
        TakeModes();
        UIProfilesMenu::Show();
        Frames(2);
        EXPECT_TRUE(FindWidget("libraryPage/create")) << "what he comes for";

        if (choice == "new_profile_unloaded") UIProfilesMenu::CreateNewProfile();
        else UIProfilesMenu::SwitchToProfile(own, *own.LastSave());
        TestInterface::Settle();
        EXPECT_FALSE(FindWidget("Dialog/buttons/BlueButton")) << "It would go on with the damage";
        Answer(choice, "RedButton");
        ASSERT_TRUE(RunUntil([] { return Me().Loaded(); }));
        // Leaving a sound farm for a new game starts with mode 4, the save. Here that must not
        // come first, or the damage would go to the server.
        EXPECT_THAT(TakeModes(), testing::Not(testing::StartsWith("4")));
        EXPECT_TRUE(Me().Save());
    }
    // Each round keeps its own copy of the unread text: the second leaves the first alone and gets
    // a 2 after its name.
    for (const char* copy : {"data_0.unread", "data_0.unread2"})
        EXPECT_EQ(Disk::Read(Disk::SaveFolder() / "preferences" / copy), "text\n" + stored);
}

TEST_F(ProfilesWindow, WithoutAnAnswerANewGameFollowsASpoiltFarmAndLeavesItsSavesAlone) {
    Start();
    Give("coins", 1500);
    Upload();
    const int first = Remote::VostekProfileId();
    Preferences::SetText("data_0", "spoilt");
    Preferences::Save();
    Await(Me().Load());
    EXPECT_FALSE(TakeErrors().empty());

    // The new game must start from the device alone. The upload after it ends with 0, and the text
    // that could not be read is kept beside the preference.
    server.Fail(99);
    UIProfilesMenu::CreateNewProfile();
    Answer("new_profile_unloaded", "RedButton");
    EXPECT_TRUE(Me().Loaded() && Me().Save());
    EXPECT_EQ(Finish(RemoteData::Current()->Save(true)), 0);
    EXPECT_EQ(Disk::Read(Disk::SaveFolder() / "preferences/data_0.unread"), "text\nspoilt");

    server.Behave();
    Upload();
    EXPECT_NE(Remote::VostekProfileId(), first);
    Open("library");
    const std::vector<Profile>& listed = UIProfilesMenu::Instanse()->Profiles();
    ASSERT_EQ(listed.size(), 2u);
    EXPECT_EQ(std::ranges::find(listed, first, &Profile::id)->LastSave()->coin, "1500");
}

TEST_F(ProfilesWindow, APaymentThatArrivesMeanwhileReachesTheFarmThatComes) {
    Start(R"(, { "children": [ { "lateStore": {} } ],
        "bankBundles": { "savedList": [
            { "Tag": "gems", "price": 1, "BundleContent": [ { "Item": { "item": "gems", "count": 10 } } ] } ] } })");
    Give("coins", 5);
    UIProfilesMenu::CreateNewProfile();
    TestInterface::Settle();
    // Tapped here and not through Answer, which would wait until the veil is gone; the payment has
    // to arrive while it is still there.
    TapWidget("Dialog/buttons/RedButton");
    ASSERT_TRUE(RunUntil(IsBusy));
    LateStore::instance->Deliver("gems." + CurrentBundle::Identifier());
    ASSERT_TRUE(RunUntil([] { return !IsBusy(); }));
    Frames(2);
    EXPECT_EQ(Count("coins"), 0);
    EXPECT_EQ(Count("gems"), 10);
    Me().Save();
    EXPECT_EQ(LateStore::confirmed, 1);
}

TEST_F(ProfilesWindow, TheServiceKeepsSevenProfiles) {
    Start();
    Upload();
    // Upload made profile 1 and save 1. Five copies, for i from 2 to 6, add one save each and
    // bring six profiles. The seventh is made through the window, which adds two saves, so the
    // last id is 6 + 2 = 8. An eighth profile is then refused.
    for (int i = 2; i < 7; ++i) {
        ASSERT_TRUE(Finish(Remote::CopyToNewProfile()));
        ASSERT_TRUE(RunUntil([&] { return RemoteData::Current()->LastSaveId() == i; }));
    }
    Open("library");
    TapWidget("libraryPage/create");
    Answer("new_profile_ask", "BlueButton");
    ASSERT_TRUE(RunUntil([] { return RemoteData::Current()->LastSaveId() == 8; }));
    Open("library");
    TapWidget("libraryPage/create");
    Answer("new_profile_limit", "Button");
    EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIProfilesMenu"));
}

TEST_F(ProfilesWindow, OfAnEndlessListItShowsTheBeginning) {
    Start();
    std::string saves, profiles;
    for (int i = 1; i <= 1000; ++i) {
        // The 1000 saves belong to profile 1. The 1000 further profiles get the numbers 2 to 1001,
        // each after a comma because profile 1 stands before them.
        saves += Format(R"({0}"{1}":{"id":{1}})", i > 1 ? "," : "", i);
        profiles += Format(R"(,"{0}":{"id":{0},"gamings":{"1":{"id":1,"saves":{"1":{"id":1}}}}})", i + 1);
    }
    AnswerWith(Format(R"({"data":{"1":{"id":1,"gamings":{"1":{"id":1,"saves":{{0}}}}}{1}}})", saves, profiles));
    Open("library");
    TapWidget("libraryPage/fold");
    Frames(3);
    const SceneObject& window = UIProfilesMenu::Instanse()->GetObject();
    // Of 1001 profiles and 1000 saves, 100 panels of each kind are built.
    EXPECT_EQ(window.GetComponentsBelow<UIProfilePanel>().size(), 100);
    EXPECT_EQ(window.GetComponentsBelow<UISavePanel>().size(), 100);
}

TEST_F(ProfilesWindow, ItSaysWhyItIsEmptyAndStaysShutWhereItWouldMeetTheWrongFarm) {
    Start();
    UIProfilesMenu::Show();
    TestInterface::Settle();
    RunFor(1);
    EXPECT_EQ(TextOf("Profiles/note"), Language::Get("profiles_none"));
    server.Kill();
    GUIManager::CloseAllWindows();
    UIProfilesMenu::Show();
    ASSERT_TRUE(RunUntil([] { return TextOf("Profiles/note") == Language::Get("profiles_unreachable"); }));
    GUIManager::CloseAllWindows();

    // During a visit Show opens no window and gives its reason in the floating message.
    VisitFriend();
    UIProfilesMenu::Show();
    Frames(2);
    EXPECT_EQ(Toast(), Language::Get("profiles_visiting"));
    EXPECT_TRUE(TestInterface::OpenWindows().empty());
}

// A list that comes after the closing opens nothing, and the next opening is not disturbed by it.
TEST_F(ProfilesWindow, AListThatArrivesAfterClosingOpensNothing) {
    Start();
    Upload();
    UIProfilesMenu::Show();
    GUIManager::CloseAllWindows();
    RunFor(2);
    EXPECT_TRUE(UIProfilesMenu::Instanse()->Profiles().empty());
    EXPECT_FALSE(FindWidget("Profiles"));

    // The first opening's request is left hanging while the second opening gets its list. Then the
    // server is made to fail and frames run until the old request has ended; its failure must not
    // empty the list now shown.
    server.Hang();
    UIProfilesMenu::Show();
    ASSERT_TRUE(RunUntil([&] { return server.Hanging() == 1; }));
    GUIManager::CloseAllWindows();
    UIProfilesMenu::Show();
    ASSERT_TRUE(RunUntil([] { return !UIProfilesMenu::Instanse()->Profiles().empty(); }));
    server.Fail(9);
    Frames(31, 1);
    RunFor(3);
    EXPECT_FALSE(UIProfilesMenu::Instanse()->Profiles().empty());
}

TEST_F(ProfilesWindow, AfterALoginItsButtonSaysSoAndTheAccountsFarmsAreListed) {
    TestSocial network;
    Start();
    UIProfilesMenu::Show();
    TestInterface::Settle();
    for (bool succeeds : {false, true}) {
        // The login is refused while this holds a value and goes through with nullopt.
        network.refusal = succeeds ? std::nullopt : std::optional("");
        TapWidget("homePage/logins/icon");
        TestInterface::Settle();
        EXPECT_EQ(TextOf("homePage/logins"), Language::Get(succeeds ? "profiles_logged_in" : "profiles_log_in"));
    }

    // What the account brings comes to the others while he looks at them.
    TestCloud::Put(server, "ann", {{"lvl", "9"}, {"a", ""}, {"b", ""}, {"c", ""}}, 9);
    // Once the network has told who he is and which further ids he has, here none, the farm stored
    // for ann can be joined. Nothing was uploaded, so it is the only one listed.
    network.Give("/me?", R"({"id":"ann"})");
    network.Give("/me/ids_for_apps", R"({"data":[]})");
    EXPECT_TRUE(RunUntil([] { return UIProfilesMenu::Instanse()->Profiles().size() == 1; }));
    TestInterface::Settle();
    EXPECT_FALSE(FindWidget("Profiles/note"));

    server.Fail(9);
    Remote::OnProfilesJoined();
    Frames(31, 1);
    RunFor(3);
    EXPECT_EQ(UIProfilesMenu::Instanse()->Profiles().size(), 1u) << "a listing that fails takes nothing away";
    EXPECT_FALSE(FindWidget("Profiles/note"));

    TapWidget("homePage/logins/icon");
    network.Give("/me?", R"({"id":"ann"})");  // a further login fetches all of it anew
}
