/*
 * Checks logins, friends, visits, photos and the loading of friends' profiles. Queries to the
 * social network wait in TestSocial until a test answers them with Give, so the test decides their
 * order and content; photos and profiles come from the test server and need frames to arrive. What
 * the manager reports is gathered in the variables below and in photos. Several tests reload the
 * section in the middle of such work, because its friend records are then replaced while requests
 * are still under way.
 */
#include "core/platform/CurrentBundle.h"
#include "core/time/Clocks.h"
#include "engine/draw/Texture.h"
#include "online/RemoteTest.h"
#include "online/remote/Remote.h"
#include "online/social/SocialManager.h"
#include "support/TestCloud.h"
#include "support/TestSocial.h"

#include <ctime>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// The events take their handlers as template arguments, so these are free functions and write to
// variables outside the fixture.
std::string socialLog;
std::vector<bool> socialLogins;
std::vector<std::string> answeredFriends;
int transfersOffered = 0;

void KeepSocialLine(const LogLine& line) { socialLog += line.message + '\n'; }
void HearSocialLogin(bool succeeded, SocialWrapper*) { socialLogins.push_back(succeeded); }
void HearFriendAnswer(SocialData& person, SocialData::SaveStatus) { answeredFriends.push_back(person.id()); }
void HearTransfer() { ++transfersOffered; }

// The network is scripted; pictures and profiles come from the server.
class Social : public RemoteTest {
protected:
    // The handlers are added before StartOnline so that they also hear what happens during the
    // start. ASSERT macros cannot be used in a constructor; StartOnline throws instead.
    Social() {
        Log::OnLine.Add<&KeepSocialLine>();
        SocialManager::OnLogin.Add<&HearSocialLogin>();
        SocialManager::OnOldGamingFound.Add<&HearTransfer>();
        StartOnline();
    }

    // Answers only the query for friends. The one for the player himself ("/me?") stays open for
    // the test to answer. The friends come without names and so appear as "a:" in Names.
    void LogInWith(std::initializer_list<const char*> friendIds) {
        SocialManager::FacebookLogin();
        JsonArray data;
        for (const char* id : friendIds) data.Add(JsonObject{{"id", id}});
        network.Give("/me/friends", JsonObject{{"data", data}}.ToJson());
    }
    static SocialData& Friend(std::string_view id) {
        if (SocialData* person = SocialManager::FindFriend(id)) return *person;
        throw std::runtime_error(Format("There is no friend {0}", id));
    }
    static std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (SocialData* person : SocialManager::friends) names.push_back(person->id() + ":" + person->name);
        return names;
    }
    void AskPhoto(std::string_view id) {
        SocialManager::LoadIcon(Friend(id),
                                SocialManager::PhotoEventHandler([this](Texture& photo) { photos.push_back(&photo); }));
    }
    // The farm as last saved, but sent by the given device. The device decides whether a farm
    // found on the server is offered for transfer.
    static ProfileDictionary FarmOf(std::string_view device) {
        Me().Save();
        ProfileDictionary farm = Player::GetLastLoadedProfile();
        farm[ProfileKey::Device] = device;
        return farm;
    }
    bool PhotosCome(size_t count) {
        return RunUntil([&] { return photos.size() == count; });
    }
    static void AskProfile(std::string_view id) {
        Friend(id).OnServerResponse.AddOnce<&HearFriendAnswer>();
        SocialManager::DownLoadProfile(Friend(id));
    }
    // The corner must be transparent and a pixel near the left edge at half height opaque. The
    // second check keeps an entirely transparent picture from passing.
    static bool IsRounded(const Texture& photo) {
        const Bitmap& picture = photo.Pixels();
        return picture.Row(0)[0].a == 0 && picture.Row(picture.size.y / 2)[3].a == 255;
    }

    TestSocial network;
    // A Ref does not keep its texture alive but turns empty when the texture goes, and tests use
    // this to see whether a photo has been let go.
    std::vector<Ref<Texture>> photos;
};

// Built on PlayerTest, so there is neither a test server nor a scripted network.
class SocialOff : public PlayerTest {};

}

TEST_F(SocialOff, WithoutAnAddressThereIsNoWrapperAndNoBot) {
    StartPlayer();
    SocialManager::FacebookLogin();
    SocialManager::FacebookPostLevelUp(7);
    EXPECT_TRUE(SocialManager::SocialAvailable().empty());
    EXPECT_TRUE(SocialManager::friends.empty());
    EXPECT_THAT(CurrentBundle::FullInfo(), HasSubstr("\r\nSocial IDs [ n/c ]\r\n"));
}

TEST_F(SocialOff, ARecordIsReadWithinBoundsAndWrittenWithoutItsDefaults) {
    StartPlayer();
    const int64_t now = Clocks::Time();
    const std::string plain = R"({"id":"a","name":"","sids":[{"id":"a","net":"fb"}]})";
    // Pairs of a record as read and as written. An lt of 86400 seconds ago is dropped while one of
    // 86399 is kept, and one in the future is cut to now. Values of a wrong type or below zero
    // become defaults and are not written. A level of 1e30 becomes 9999. Where sids has a usable
    // entry it takes the place of the id, which is then written as null if no entry is for "fb".
    const std::pair<std::string, std::string> cases[] = {
        {Format(R"({"id":"a","lt":{0}})", now - 86400), plain},
        {Format(R"({"id":"a","lt":{0}})", now + 30 * 86400),  // by a clock that was ahead
         Format(R"({"id":"a","name":"","lt":"{0}","sids":[{"id":"a","net":"fb"}]})", now)},
        {R"({"id":"a","name":[],"gid":-4,"pid":{},"level":"x","lt":-1,"sids":7})", plain},
        {Format(R"({"id":"a","name":"A","gid":3,"pid":4,"level":1e30,"lt":"{0}","sids":[1,{"id":"b","net":"x"}]})",
                now - 86399),
         Format(R"({"id":null,"name":"A","gid":3,"pid":4,"lt":"{0}","level":9999,"sids":[{"id":"b","net":"x"}]})",
                now - 86399)}};
    for (const auto& [saved, written] : cases)
        EXPECT_EQ(SocialData(JsonObject::FromJson(saved)).Serialize().ToJson(), written);

    // Update takes over the id, fills in the pid that was missing, and leaves the name, the gid of
    // 3 and the level alone.
    SocialData kept(JsonObject{{"id", "a"}, {"name", "A"}, {"gid", 3}});
    SocialData other(JsonObject{{"id", "b"}, {"gid", 7}, {"pid", 8}, {"level", 5}});
    kept.Update(&other);
    EXPECT_EQ(Format("{0} {1} {2} {3} {4}", kept.id(), kept.name, kept.GamingId, kept.ProfileId, kept.level),
              "b A 3 8 0");
}

TEST_F(Social, TwoLoginsAtOnceReachTheServersAndOfferOneTransfer) {
    TestCloud::Put(server, "ann", FarmOf("another device"), 1);
    // The second login starts after the first has been answered but before any frame has run, so
    // the server work of both overlaps.
    for (int login = 0; login < 2; ++login) {
        LogInWith({"a", "b"});
        network.Give("/me?", R"({"id":"ann","name":"Ann"})");
        network.Give("/me/ids_for_apps", R"({"data":[{"id":"ann2","app":{"id":"7","name":"Other"}}]})");
    }
    ASSERT_TRUE(RunUntil([] { return transfersOffered > 0; }));
    int asked = 0;
    // Take removes the requests it returns, so those of mode 15 are added up over the frames until
    // both logins have sent theirs.
    ASSERT_TRUE(RunUntil([&] {
        for (const TestServer::Request& request : server.Take("/live/")) asked += request.fields.Get("mode", 0) == 15;
        return asked == 2;
    }));
    // Leaves time for a second offer to arrive; without it the count of 1 would say little.
    RunFor(1);
    EXPECT_EQ(transfersOffered, 1);
    EXPECT_THAT(network.permissions, ElementsAre("public_profile", "user_friends"));
    EXPECT_THAT(Names(), ElementsAre("rosa:Rosa", "a:", "b:"));
    EXPECT_THAT(server.Tell("profiles").ToJson(),
                testing::AllOf(HasSubstr(R"("sid":"ann")"), HasSubstr(R"("sgid":"app")"),
                               HasSubstr(R"({"name":"Other","social":{"id":"ann2","net":"fb"},"gameId":"7"})")));
    EXPECT_THAT(CurrentBundle::FullInfo(), HasSubstr("Social IDs [ fb: ann;  ]"));

    // Nobody logs in after this restart, so the user id and the friends must come from the save.
    Restart();
    EXPECT_EQ(Me().UserId(), "ann");
    EXPECT_THAT(Names(), ElementsAre("rosa:Rosa", "a:", "b:"));
    EXPECT_TRUE(SocialManager::IsBot(1));

    // Another account, after a preview has fixed the user id.
    Me().SetUserId("ann");
    SocialManager::FacebookLogin();
    network.Give("/me?", R"({"id":"ben"})");
    EXPECT_EQ(Me().UserId(), "ben");
}

TEST_F(Social, TheFarmThatThisDeviceSentIsNotFoundAgain) {
    TestCloud::Put(server, "ann", FarmOf(Me().IMEI()), 1);
    LogInWith({});
    network.Give("/me?", R"({"id":"ann"})");
    network.Give("/me/ids_for_apps", R"({"data":[]})");
    // Waits until the farm has really been asked for, then 2 seconds for the answer. Otherwise 0
    // offers might just mean that nobody had looked.
    ASSERT_TRUE(RunUntil([&] { return !server.Take(TestCloud::Path).empty(); }));
    RunFor(2);
    EXPECT_EQ(transfersOffered, 0);
}

TEST_F(Social, RefusalsAndErrorsLeaveNoIdAndNoTokenInTheLog) {
    for (const char* refusal : {"", "no connection"}) {
        network.refusal = refusal;
        SocialManager::FacebookLogin(Callback<>([] { ADD_FAILURE(); }));
    }
    EXPECT_THAT(socialLogins, ElementsAre(false, false));
    EXPECT_TRUE(network.queries.empty());

    network.refusal.reset();
    // The first answer has a good id along with an error, and the error must win. The other two
    // have no error text, but their content is an error object or no JSON. None of them may leave
    // a player or a changed user id.
    const std::pair<const char*, const char*> answers[] = {
        {R"({"id":"x"})", "bad token SECRET-TOKEN"}, {R"({"error":{"code":190}})", ""}, {"<html>", ""}};
    for (auto [raw, error] : answers) {
        SocialManager::FacebookLogin();
        network.Give("/me?", raw, error);
        network.Give("/me/friends", raw, error);
    }
    EXPECT_FALSE(SocialManager::player());
    EXPECT_EQ(Me().UserId(), Me().IMEI());
    EXPECT_TRUE(network.queries.empty());
    EXPECT_THAT(socialLog, HasSubstr("Friends load error: bad token"));
    EXPECT_THAT(socialLog, Not(HasSubstr("SECRET-TOKEN")));
}

TEST_F(Social, FriendsAreParsedMergedAndNeverRemoved) {
    LogInWith({"a", "b"});
    SocialManager::GetFriends();
    // This second answer lacks "a", who stays, and gives "b" his name, trimmed at both ends. uid
    // and first_name stand in for id and name, and a number serves as an id. The entry with an
    // empty id and the bare 5 are dropped.
    network.Give("/me/friends", R"({"data":[{"id":"b","name":" u0414u043e u043c "}, {"uid":12,"first_name":"Al"},
        {"id":"","name":"Nobody"}, 5]})");
    EXPECT_THAT(Names(), ElementsAre("rosa:Rosa", "a:", "b:До м", "12:Al"));

    SocialManager::AppRequest();
    EXPECT_THAT(network.invitations.at(0).filters, ElementsAre("app_non_users"));
    EXPECT_FALSE(network.invitations[0].maxRecipients);
    // After the logout AppRequest sends no invitation, so the count stays at 1. facebookLoggedIn
    // still gives true, so it does not tell whether requests will go out.
    SocialManager::FacebookLogout();
    SocialManager::AppRequest();
    EXPECT_EQ(network.invitations.size(), 1u);
    EXPECT_TRUE(SocialManager::facebookLoggedIn());
}

TEST_F(Social, AnEndlessIdOrNameIsNone) {
    const std::string endless(1000, 'x');
    const std::string user = Me().UserId();
    SocialManager::FacebookLogin();
    network.Give("/me?", JsonObject{{"id", endless}}.ToJson());
    EXPECT_EQ(Me().UserId(), user);
    // A name that is too long costs only the name, so "a" remains without one. An id that is too
    // long, or none, costs the whole entry.
    network.Give("/me/friends", Format(R"({"data":[{"id":"a","name":"{0}"},{"id":"{0}"},{"name":"{0}"}]})", endless));
    EXPECT_THAT(Names(), ElementsAre("rosa:Rosa", "a:"));
}

TEST_F(Social, TheFriendsComeAlongToANewFarm) {
    LogInWith({"a"});
    ASSERT_TRUE(Finish(Remote::CreateNewProfile()));
    ASSERT_TRUE(RunUntil([] { return Me().Loaded(); }));
    // Answers a query that was sent without a new login, after the new farm had loaded.
    network.Give("/me/friends", R"({"data":[{"id":"a"}]})");
    EXPECT_THAT(Names(), ElementsAre("rosa:Rosa", "a:"));
    // Cleared so that a query caused by the visit or the return would stand out.
    network.queries.clear();
    VisitFriend();
    ReturnHome();
    EXPECT_TRUE(network.queries.empty()) << "He has them all";
}

// It took half a minute while each was compared with everybody.
TEST_F(Social, ACrowdOfSavedFriendsDoesNotHoldUpTheNext) {
    JsonArray saved, data;
    for (int i = 0; i < 60'000; ++i) saved.Add(JsonObject{{"id", i}});
    // Ids 59000 to 59999 are already saved and 4000 are new: 60000 + 4000 and the bot make 64001.
    for (int i = 59'000; i < 64'000; ++i) data.Add(JsonObject{{"id", i}});
    LoadWith({{"sm", JsonObject{{"friends", saved}}.ToJson()}});
    SocialManager::FacebookLogin();
    // Processor time: the machine may be busy with other tests.
    const std::clock_t start = std::clock();
    network.Give("/me/friends", JsonObject{{"data", data}}.ToJson());
    EXPECT_LT(std::clock() - start, 8 * CLOCKS_PER_SEC);
    EXPECT_EQ(SocialManager::friends.size(), 64'001u);
}

TEST_F(Social, AVisitChangesOnlyTheHostsLevelAndPhotosOutlastIt) {
    LogInWith({"2001"});
    AskPhoto("2001");
    ASSERT_TRUE(PhotosCome(1));

    Me().Save();
    Player& host = Player::Create();
    // The host has the id of the friend, which is how his level of 12 finds its way into the
    // friend's record. The friends and player in the host's own section must not be taken over.
    host.SetUserId("2001");
    Await(host.Load({{"lvl", "12"}, {"ver", CurrentBundle::Version()}, {"sm", R"({"friends":[],"pl":{"id":"x"}})"}}));
    EXPECT_FALSE(SocialManager::player());
    // The return replaces the friend records, so this Ref turns empty. Level and photo have to be
    // handed on to the new record, the photo as the same texture.
    Ref<SocialData> before = &Friend("2001");
    ReturnHome();
    EXPECT_FALSE(before);
    EXPECT_EQ(Friend("2001").level, 12);
    EXPECT_TRUE(photos[0] && Friend("2001").Photo() == photos[0]);
    EXPECT_EQ(SocialManager::Bot(), SocialManager::friends.at(0).Get());

    // Only "z" is a usable entry. Friend 2001 is gone from the list, and his photo goes with him.
    LoadWith({{"sm", R"({"friends":[3,{"id":"z"}],"soc":[{}],"pl":[]})"}});
    EXPECT_THAT(Names(), ElementsAre("rosa:Rosa", "z:"));
    EXPECT_FALSE(photos[0]);
}

TEST_F(Social, ProfilesLoadOneAtATimeAndTheLastMarkedGoesFirst) {
    LogInWith({"a", "b", "c"});
    TestCloud::Put(server, "c", {{"lvl", "17"}}, 17);
    // "a" starts at once and the others wait. When it is done, "c", marked last, goes before "b".
    // "a" and "b" have no farm on the server and are answered all the same.
    for (const char* id : {"a", "b", "c"}) AskProfile(id);
    EXPECT_EQ(Friend("c").Status(), SocialData::SaveStatus::Unavailable);
    ASSERT_TRUE(RunUntil([] { return answeredFriends.size() == 3; }));
    EXPECT_THAT(answeredFriends, ElementsAre("a", "c", "b"));
    EXPECT_EQ(Friend("c").level, 17);

    // Without an answer nobody is told, and the next press asks again.
    answeredFriends.clear();
    server.Fail(1, TestCloud::Path);
    AskProfile("a");
    ASSERT_TRUE(RunUntil([] { return !Friend("a").profileLoading; }));
    EXPECT_TRUE(answeredFriends.empty());

    server.Hang(1, TestCloud::Path);
    AskProfile("a");
    ASSERT_TRUE(RunUntil([&] { return server.Hanging() == 1; }));
    // Long enough for the hanging request to be given up, so that the next press can send a new
    // one.
    Skip(15);
    AskProfile("a");
    ASSERT_TRUE(RunUntil([] { return answeredFriends.size() == 1; }));

    AskProfile("b");
    // Reloads while "b" is under way. The loader must not go on waiting for it, or "c" would get
    // no answer.
    SaveAndReload();
    AskProfile("c");
    EXPECT_TRUE(RunUntil([] { return answeredFriends.back() == "c"; }));
}

TEST_F(Social, PhotosAreRoundedCachedAndSurviveALoadAtAnyStep) {
    LogInWith({"2001"});
    const Disk::Path file = Friend("2001").PhotoPath();
    // Reloads the section after 0 to 7 frames, first with the photo coming from the server, then
    // from its file. The file written in the last round without cache serves the cached ones.
    for (bool cached : {false, true})
        for (int frames = 0; frames < 8; ++frames) {
            photos.clear();
            Friend("2001").SetPhoto(nullptr);
            // In the first cached round the server is ended for good, so from then on a photo can
            // come only from the disk.
            if (!cached) remove(file);
            else if (frames == 0) server.Kill();
            // Two requests for one photo must both be answered, and with the same texture.
            AskPhoto("2001");
            AskPhoto("2001");
            Frames(frames);
            SocialManager::Current()->Deserialize(SocialManager::Current()->Serialize());
            ASSERT_TRUE(PhotosCome(2)) << frames;
            EXPECT_TRUE(photos[0] && photos[0] == photos[1] && IsRounded(*photos[0])) << frames;
        }
}

TEST_F(Social, BadFilesAndBadIdsStopNoOtherPhoto) {
    LogInWith({"../x", "2001", "2002", "2003", "2005"});
    const std::string picture = Disk::Read(Disk::GameFolder() / "tools/server/pictures/2001.png").value();
    // Two files cut short at different lengths, and for 2003 a folder in the place of the file, so
    // that his photo cannot be stored.
    Disk::Write(Friend("2001").PhotoPath(), picture.substr(0, 300));
    Disk::Write(Friend("2002").PhotoPath(), picture.substr(0, 150));
    Disk::Write(Friend("2003").PhotoPath() / "in the way", "");
    server.Answer(200, picture, 1, "/../x/picture");
    for (const char* id : {"../x", "2005", "2001", "2002", "2003"}) AskPhoto(id);
    // Four of the five come; 2005 gets none and must not hold up the others.
    ASSERT_TRUE(PhotosCome(4));
    EXPECT_FALSE(TakeErrors().empty());  // 2003's file

    // The id is percent-encoded in the file name. Taken as it stands, "../x" would lead out of the
    // FBTextures folder.
    EXPECT_TRUE(exists(Disk::SaveFolder() / "FBTextures/%2E%2E%2Fx.png"));
    EXPECT_FALSE(exists(Disk::SaveFolder() / "x.png"));
    // The cut files end differently: for 2001 a file that decodes is in place afterwards, while
    // 2002 shows a picture of 2 by 2 and his file is removed, so it is not read again next time.
    EXPECT_TRUE(Bitmap::Decode(Disk::Read(Friend("2001").PhotoPath()).value()));
    EXPECT_EQ(Friend("2002").Photo()->Size(), Vector2Int(2, 2));
    EXPECT_FALSE(exists(Friend("2002").PhotoPath()));
    EXPECT_TRUE(IsRounded(*Friend("2003").Photo()));
    EXPECT_FALSE(Friend("2005").Photo());
    EXPECT_THAT(socialLog, HasSubstr("Error loading image: "));
    EXPECT_THAT(socialLog, Not(HasSubstr("SECRET-TOKEN")));
}
