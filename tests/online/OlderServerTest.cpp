#include "core/platform/CurrentBundle.h"
#include "core/text/StringUtils.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Preferences.h"
#include "online/RemoteTest.h"
#include "online/legacy/PlayerNetworkUtilities.h"
#include "online/legacy/ProfileUploader.h"
#include "online/legacy/ServerProfilesConfig.h"
#include "online/network/ServerAddresses.h"
#include "online/network/ServerConfig.h"
#include "online/remote/Remote.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/Secrets.h"
#include "support/TestCloud.h"

using namespace ServerDataTransfer;

namespace {

const ProfileDictionary farm{{"lvl", "9"}};

class OlderServer : public RemoteTest {
protected:
    // The modes of the requests since the last look, and of those of one more second.
    std::string Sent() {
        // The second lets requests that are about to leave still be counted. The result reads like
        // "SAVE CLOUD", or "" when nothing was sent.
        RunFor(1);
        std::string modes;
        for (const TestServer::Request& request : server.Take(TestCloud::Path))
            modes += (modes.empty() ? "" : " ") + request.fields.Get("mode", "");
        return modes;
    }
    bool ServerHasLevel(std::string_view user, int level) {
        return RunUntil([&] { return TestCloud::LevelOf(server, user) == level; });
    }
};

class ServerLoader : public OlderServer {
protected:
    // The setting names the loader, so it is laid down before a test starts the player.
    ServerLoader() { Data("settings/PlayerSettings.json", R"({ "Loader": "PlayerLoaderServer" })"); }
};

// Hooked to OnLoaded, it gives the farm an account at each load. Without it the player goes by the
// device's id, under which nothing is uploaded.
void LogIn(Player& player, bool) { player.SetSocialId("ann"); }

}

TEST_F(OlderServer, FieldsGoInTheOrderOfAddingAndAreSignedInTheOrderOfTheirNames) {
    StartPlayer().SetLevel(7);
    auto written = [](const WebForm& form) {
        std::string text;
        for (const WebForm::Field& field : form.Fields()) text += Format("{0}={1} ", field.name, field.value);
        return text;
    };
    // The expected signature: the joined values, hashed with the prefix secret and
    // ServerConfig::Sole() joined as the second argument.
    auto code = [](std::string_view text) {
        return StringUtils::Md5Sum(text, Secrets::Get(KeyPrefixSecret) + ServerConfig::Sole());
    };
    MessageArgs args;
    args[StoreParamName::Data] = "d";
    // An argument without a value is left out of the form and of the signed text.
    args[StoreParamName::URL] = std::nullopt;
    args[StoreParamName::userID] = "abc";
    // Written as Data, userID, Level, mode, but signed as mode, userID, Level, Data: "FILE" +
    // "abc" + "7" + "d".
    EXPECT_EQ(written(MakeRequest(ServerModeName::FILE, args)),
              Format("Data=d userID=abc Level=7 mode=FILE code={0} ", code("FILEabc7d")));

    // The player is at level 8 now, yet the request made from the same args still says 7, in the
    // field as in the signature.
    Me().SetLevel(8);
    EXPECT_EQ(written(MakeRequest(ServerModeName::DROP, args)),
              Format("Data=d userID=abc Level=7 mode=DROP code={0} ", code("DROPabc7d")));
}

TEST_F(OlderServer, AProfileIsSentFoundFetchedAndDropped) {
    StartPlayer();
    // Dots and a slash, letters beyond ASCII, a space and an ampersand: the name must reach the
    // server unchanged through the form's encoding.
    const std::string user = "../Аня & co";
    // An empty dictionary is the answer that there is no profile. A download that failed gives
    // nullopt instead, and callers depend on the difference.
    EXPECT_EQ(Finish(ProfileGet(user, true)), ProfileDictionary());
    EXPECT_EQ(Finish(ProfileAskURI(user)), "");
    ASSERT_TRUE(Finish(ProfileSend(farm, user, ArgsFor(user))));
    EXPECT_NE(Finish(ProfileAskURI(user)), "");
    EXPECT_EQ(Finish(ProfileGet(user, true)), farm);

    EXPECT_FALSE(Application::IsQuitting());
    Finish(ProfileDrop(user));
    EXPECT_TRUE(Application::IsQuitting());
    EXPECT_EQ(Finish(ProfileAskURI(user)), "");

    // With other secrets the signature no longer fits and the server refuses.
    Secrets::LayOver({{std::string(KeyPrefixSecret), "wrong"}, {std::string(ServerConfig::SoleSecret), "too"}});
    EXPECT_FALSE(Finish(ProfileSend(farm, user, ArgsFor(user))));
    EXPECT_EQ(Finish(ProfileAskURI(user)), "") << "An error page is no answer";
}

TEST_F(OlderServer, ADownloadThatBringsNoProfileFailsOrIsRepeated) {
    StartOnline();
    TestCloud::Put(server, "ann", farm, 9);
    auto misbehave = [&] {
        server.Answer(200, "+");
        server.Answer(500, "-");
        server.Drop();
        server.Answer(200, PackProfile(farm, "somebody else"));
        server.Answer(200, "PK\5\6" + std::string(18, '\0'));  // an archive without entries
    };
    misbehave();
    // With true as the second argument there is one try, so each of the five bad answers comes
    // back as a failure.
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Finish(ProfileGet("ann", true)), std::nullopt) << i;
    server.Take();

    misbehave();
    // With false the download is repeated until a profile comes: five bad answers and the good one
    // make the 6 requests counted below. Each try has its own rid.
    EXPECT_EQ(Finish(ProfileGet("ann", false)), farm);
    auto sent = server.Take();
    ASSERT_EQ(sent.size(), 6u);
    EXPECT_NE(sent[0].query.Get("rid", ""), sent[1].query.Get("rid", ""));
    EXPECT_FALSE(TakeErrors().empty()) << "A wrong password is worth a line";
}

TEST_F(OlderServer, OnlyADownloadIsGivenUpAfterTenSeconds) {
    StartOnline();
    server.Hang(3);
    auto get = ProfileGet("ann", true);
    auto send = ProfileSend(farm, "ann", ArgsFor("ann"));
    auto ask = ProfileAskURI("ann");
    ASSERT_TRUE(RunUntil([&] { return server.Hanging() == 3; }, 2));
    // 7 seconds are within the limit; two more frames of 2 make 11 and pass it. The upload and the
    // question are still waiting then.
    Frames(1, 7);
    EXPECT_FALSE(get.IsDone());
    Frames(2, 2);
    EXPECT_TRUE(get.IsDone());
    EXPECT_FALSE(send.IsDone() || ask.IsDone());
}

TEST_F(OlderServer, WithoutAnAddressEveryExchangeFailsAtOnce) {
    ServerAddresses::PointAllAt("");
    StartPlayer();
    auto get = ProfileGet("ann", false);
    auto send = ProfileSend(farm, "ann", ArgsFor("ann"));
    auto ask = ProfileAskURI("ann");
    // No frame has been turned since the calls, so the tasks must be finished when they are
    // returned. Dropping still ends the program, even with nobody to tell.
    ASSERT_TRUE(get.IsDone() && send.IsDone() && ask.IsDone() && ProfileDrop("ann").IsDone());
    EXPECT_TRUE(!get.Result() && !send.Result() && ask.Result().empty() && Application::IsQuitting());
}

TEST_F(OlderServer, ThePlatformChoosesTheFirstAddressThatNamesItAndWhetherToUpload) {
    // On ANDROID the first entry is passed over and the second taken; the third names the platform
    // too but comes too late. Uploading is allowed for IOS alone.
    Data("settings/ServerProfilesConfig.json", R"({ "anyPlatform": false, "uploadProfiles": ["IOS"],
        "overrideProfileURL": [ { "URL": "/ios", "Platforms": ["IOS"] },
                                { "URL": "https://first.invalid/p.php", "Platforms": ["WEB", "ANDROID"] },
                                { "URL": "/second", "Platforms": ["ANDROID"] } ] })");
    // Logged in, so that the silence after the restart is due to the platform and not to the
    // missing account.
    Player::OnLoaded.Add<&LogIn>();
    StartPlayer();
    ASSERT_EQ(CurrentBundle::Platform(), PlatformType::ANDROID);
    EXPECT_EQ(ServerProfilesConfig::ProfileURL(), server.Address("/p.php")) << "The stand-in serves for every host";
    Restart();
    RunFor(1);
    EXPECT_TRUE(server.Take("/p.php").empty());

    ServerAddresses::PointAllAt("");
    EXPECT_EQ(ServerProfilesConfig::ProfileURL(), "https://first.invalid/p.php");
}

TEST_F(OlderServer, TheFirstLoadAndANewSessionUploadButNeverUnderTheDevicesId) {
    StartPlayer(R"({ "use": "services/ProfilePreviews" })").SetSocialId("ann");
    ProfileUploader::TryUploadProfile(Me());
    EXPECT_EQ(Sent(), "") << "Nothing has been saved yet";
    Me().SetLevel(3);
    Restart();
    EXPECT_EQ(Sent(), "");

    Player::OnLoaded.Add<&LogIn>();
    Restart();
    EXPECT_EQ(Sent(), "CLOUD") << "A farm that began here might take another's place";
    Restart();
    ASSERT_TRUE(ServerHasLevel("ann", 3));
    EXPECT_EQ(Sent(), "SAVE CLOUD");
    VisitFriend(farm);
    ReturnHome();
    EXPECT_EQ(Sent(), "");

    Me().SetLevel(4);
    // A pause of 200 seconds counts as a new session and sends level 4 without a restart.
    FrameLoop::Pause(true);
    Skip(200);
    FrameLoop::Pause(false);
    ASSERT_TRUE(ServerHasLevel("ann", 4));
    EXPECT_EQ(Finish(ProfileGet("ann", true)).value().at("lvl"), "4");
}

TEST_F(OlderServer, AWebProfileComesFromTheProfileServiceElseFromHere) {
    StartOnline();
    Me().SetLevel(5);
    Me().Save();
    ASSERT_GT(Finish(Remote::Save()), 0);
    TestCloud::Put(server, "bob", farm, 9);

    struct Case {
        const char* user;
        int gaming;
        bool orNew;
        int level;  // 0: nothing is loaded
    };
    const int known = Remote::VostekGamingId();
    // The known gaming is served by the profile service with level 5. An unknown one, 77, or none
    // falls back to the older server's 9. For "nobody" neither has a farm, so the flag decides
    // between nothing and a new one at level 1.
    for (Case c : {Case{"bob", known, false, 5}, Case{"bob", 77, false, 9}, Case{"bob", 0, false, 9},
                   Case{"nobody", 0, false, 0}, Case{"nobody", 0, true, 1}}) {
        SCOPED_TRACE(Format("{0} {1} {2}", c.user, c.gaming, c.orNew));
        Player& host = Player::Create();
        host.SetGamingId(c.gaming);
        host.SetProfileId(c.gaming ? Remote::VostekProfileId() : 0);
        std::optional<bool> loaded;
        Await(PlayerNetworkUtilities::LoadWebProfile(host, c.user, c.orNew, {&host, [&](bool is) { loaded = is; }}));
        EXPECT_EQ(loaded, c.level > 0);
        EXPECT_EQ(host.Loaded() ? host.Level() : 0, c.level);
        EXPECT_EQ(host.UserId(), c.user);
        TakeErrors();  // the profile service's, of the unknown gaming
    }
}

TEST_F(ServerLoader, TheServersProfileCountsUnlessTheDeviceHoldsALaterOneThatNeverArrived) {
    EXPECT_TRUE(StartPlayer().IsNewProfile());
    Me().SetSocialId("ann");
    // Saves a level whose upload fails, then starts again from what the disk holds. The device is
    // left with a farm that the server has not heard of.
    auto restartUnheard = [&](int level) {
        Me().SetLevel(level);
        server.Fail(1, TestCloud::Path);
        Me().Save();
        Sent();
        Scenes::UnloadAll();
        Preferences::Reload();
        OpenGame();
        Me().SetSocialId("ann");
    };
    restartUnheard(2);
    EXPECT_EQ(Me().Level(), 2) << "The server has none yet";
    ASSERT_TRUE(Me().Save() && ServerHasLevel("ann", 2));
    restartUnheard(3);
    EXPECT_EQ(Me().Level(), 3);

    Skip(60);
    Me().Save();
    Sent();
    // A copy of the last profile with another level. As the device holds nothing unsent by now,
    // the server's copy counts.
    ProfileDictionary playedElsewhere = Player::GetLastLoadedProfile();
    playedElsewhere["lvl"] = "9";
    TestCloud::Put(server, "ann", playedElsewhere, 9);
    Await(Me().Load());
    EXPECT_EQ(Me().Level(), 9);

    // The clock goes back half a minute, so level 10 is saved with an earlier time than the
    // server's 9. It never arrived either, but being the older one it loses.
    Skip(-30);
    restartUnheard(10);
    EXPECT_EQ(Me().Level(), 9) << "The server's was saved later";
}

TEST_F(ServerLoader, NoAnswerNeverStartsANewGame) {
    TestCloud::Put(server, Device::Current().Id(), farm, 9);
    // Two failures and two waits: one FILE within the first 3 seconds, another within the next 4,
    // and the third brings the farm.
    server.Fail(2, TestCloud::Path);
    StartGame(R"({ "children": [ { "use": "Players" } ] })");
    RunFor(3);
    EXPECT_EQ(Sent(), "FILE");
    RunFor(4);
    EXPECT_EQ(Sent(), "FILE");
    // Until the farm is there nothing can be saved, so an empty one cannot take its place.
    EXPECT_FALSE(Me().Save());
    ASSERT_TRUE(RunUntil([] { return Me().Loaded(); }));
    EXPECT_EQ(Me().Level(), 9);

    // Now the device holds a farm of its own, so a dead server does not keep him waiting.
    server.Kill();
    Me().SetLevel(10);
    Restart();
    EXPECT_EQ(Me().Level(), 10);
}

TEST_F(ServerLoader, DeletingErasesBothAndEndsTheProgram) {
    StartPlayer().Save();
    ASSERT_TRUE(ServerHasLevel(Me().UserId(), 1));
    Me().Loader()->Delete(Me());
    ASSERT_TRUE(RunUntil(Application::IsQuitting));
    // Quitting is carried through before the look, so a farm written back on the way out would be
    // noticed.
    FrameLoop::Quit();
    EXPECT_EQ(TestCloud::LevelOf(server, Me().UserId()), 0);
    EXPECT_FALSE(Preferences::Has(PlayerLoaderLocal::Slots[0]));
}
