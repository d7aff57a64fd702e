/*
 * Tries out how a farm from elsewhere, out of the cloud or out of a file left by another edition,
 * is offered, previewed and then kept or given back. The services announce their dialogs through
 * Messages; the tests collect them and answer by calling result with a button. The usual path is
 * an offer, First to look at it, the other farm loaded with saving blocked, and a question where
 * First keeps it and Third brings the own farm back. Until that answer the device's stored farm
 * and the cloud's must both stay as they were. Much depends on order, as uploads are held back
 * until the cloud's save has been offered or found not worth offering.
 */
#include "camera/InputRestrictions.h"
#include "core/platform/CurrentBundle.h"
#include "core/platform/NativeTools.h"
#include "core/time/Clocks.h"
#include "engine/system/Preferences.h"
#include "online/RemoteTest.h"
#include "online/legacy/ProfileLoader.h"
#include "online/legacy/ProfileTransfer.h"
#include "online/legacy/ProfileUploader.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteData.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/PlayerProfile.h"
#include "support/TestCloud.h"

using std::filesystem::exists;
using testing::HasSubstr;

namespace {

// Filled by NoteDialog, oldest first. They are globals because the listeners are plain functions
// without a fixture.
std::vector<DialogRequest> dialogs;
std::string floating;

void NoteDialog(const DialogRequest& request) { dialogs.push_back(request); }
void NoteMessage(const std::string& text, float) { floating = text; }
std::string Lesson(bool& allowed) { return allowed = false, "Lesson"; }
void LogIn(Player& player, bool) { player.SetSocialId("ann"); }

// Level 3 on the device, and level 9 wherever the other farm comes from. The test answers the dialogs.
class Previews : public RemoteTest {
protected:
    // The numbers that a dialog's result expects: -1 for closing it, then 0, 1 and 2 for its
    // buttons.
    enum Button { Closed = -1, First, Second, Third };

    void StartAtLevel3() {
        Messages::OnDialogRequested.Add<&NoteDialog>();
        Messages::OnMessageShowRequested.Add<&NoteMessage>();
        // The lesson has yet to be played on the other farm.
        StartPlayer(R"({ "use": "services/ProfilePreviews" },
                       { "tutorial": { "SavegameKey": "saving", "AutoStart": "Once" }, "children": [
                         { "tutorialActionWait": { "Seconds": 0.5 } }, { "tutorialActionSave": {} } ] })")
            .SetLevel(3);
        // One second outlasts the lesson's 0.5, so the own farm has it behind it, and stored,
        // before the restart.
        RunFor(1);
        Restart();
        Me().SetSocialId("ann");
        RunFor(1);
    }
    // Takes the oldest dialog off the list. Throwing ends the test at the dialog that is missing,
    // where front() of an empty vector would be undefined.
    static DialogRequest Next(double within = 8) {
        if (!RunUntil([] { return !dialogs.empty(); }, within)) throw std::runtime_error("No dialog comes");
        DialogRequest first = dialogs.front();
        dialogs.erase(dialogs.begin());
        return first;
    }
    // Stops as soon as a dialog comes and leaves it in the list for Next. A true result costs the
    // whole time given.
    static bool Quiet(double seconds) {
        return !RunUntil([] { return !dialogs.empty(); }, seconds);
    }
    // Reads what the device has stored, which during a preview differs from the farm on show.
    static std::string StoredLevel() {
        return PlayerProfile::FromStoredText(Preferences::GetText(PlayerLoaderLocal::Slots[0])).at("lvl");
    }
    static void ExpectOwnFarm() {
        EXPECT_TRUE(Me().Loaded());
        EXPECT_EQ(Me().Level(), 3);
        EXPECT_FALSE(ProfilePreview::IsRunning());
        EXPECT_EQ(Player::GetSaveBlockerList(), "");
    }
};

class CloudPreview : public Previews {
protected:
    // The order matters: the loader is set before the player starts, and the cloud gets its farm
    // after that, so the start itself finds nothing to offer.
    explicit CloudPreview(std::string_view loader = "PlayerLoaderLocal") {
        Data("settings/PlayerSettings.json", Format(R"({ "Loader": "{0}" })", loader));
        StartAtLevel3();
        TestCloud::Put(server, "ann", {{"lvl", "9"}}, 9);
    }
    static ProfileLoader& Loader() { return *ProfileLoader::Instance(); }
    // Has the cloud asked and answers the offer with First, which starts the preview. The question
    // about keeping the farm is left to the test.
    static void Accept() {
        Loader().ReturnProfileInfo(true);
        Next().result(First);
    }
};

class CloudPreviewWithServerLoader : public CloudPreview {
protected:
    CloudPreviewWithServerLoader() : CloudPreview("PlayerLoaderServer") {}
};

class Transfer : public Previews {
protected:
    // The file is named after the edition that is to read it: this one by default, the successor's
    // identifier for an export.
    static Disk::Path FileOf(std::string_view edition = CurrentBundle::Identifier()) {
        return NativeTools::GetExternalSavePath(Format("{0}_transfer.temp", edition));
    }
    static void FindFile(std::string_view text = PlayerProfile::ToStoredText({{"lvl", "9"}})) {
        Disk::Write(FileOf(), text);
        // The file is looked for at the start, so it takes a restart to be found.
        Restart();
    }
    void Outdate() {
        JsonObject descriptor{{"to", "com.new_2"}, {"store", "https://store.invalid/new"}};
        server.Tell("editions", {{CurrentBundle::Identifier(), descriptor}});
    }

    // Refuses a permission until granted is set. Asking for it is noted and changes nothing by
    // itself.
    struct StrictDevice : TestDevice {
        bool HasPermission(std::string_view) const override { return granted; }
        void RequestPermission(std::string_view name) override { asked += name; }
        bool granted = false;
        std::string asked;
    } strict;
};

}

TEST_F(CloudPreview, OnlyANewerOrHigherSaveIsOffered) {
    // Makes the own save some 600 seconds old, against which the ages below are measured.
    Skip(600);
    // An answer is the server's time, the save's time and its level. 1000:500 is 500 seconds old,
    // newer than the own 600, and is offered even at level 2; 1000:300 is 700 old and needs level
    // 4 to be offered. Without a whole number in each of the three places, or with one too large,
    // it is no offer; a fourth part is ignored. In the last the age is -4294967295, which 32 bits
    // cannot hold, and it still has to count as newer.
    const std::pair<const char*, bool> answers[] = {{"1000:500:3", true}, {"1000:300:3", false},
                                                    {"1000:300:4", true}, {"1000:500:2:more", true},
                                                    {"1000:1000", false}, {"1000:1000:x", false},
                                                    {"1:1.5:9", false},   {"1:1:9999999999", false},
                                                    {"-", false},         {"-2147483648:2147483647:1", true}};
    for (bool isHeldBack : {false, true})
        for (auto [answer, offered] : answers) {
            if (isHeldBack) ProfileUploader::HoldBack();
            server.Answer(200, answer, 1, TestCloud::Path);
            Loader().ReturnProfileInfo(true);
            EXPECT_EQ(!Quiet(1), offered) << answer;
            if (offered) Next().result(Second);
            dialogs.clear();
            ExpectOwnFarm();
        }
    Loader().ReturnProfileInfo(false);
    // The own level and the own time: neither higher nor newer, so there is no offer.
    Loader().CheckProfileTime({{3, Me().LastSave()}});
    EXPECT_TRUE(Quiet(1));

    // Loading an empty profile begins a new farm.
    Await(Me().Load({}));
    Loader().CheckProfileTime({{1, DateTime(2020, 3, 4, 0, 5)}});
    EXPECT_THAT(Next().message, HasSubstr("Level 1, 3/4/2020 12:05 am")) << "A new farm is offered anything";
}

TEST_F(CloudPreview, WhatThisDeviceUploadedOrTookIsNotOfferedAgain) {
    ProfileUploader::Release();
    // Uploads the device's own farm, which the cloud then reports back. He must not be offered
    // what came from here.
    ASSERT_TRUE(Finish(ProfileUploader::Upload(Player::GetLastLoadedProfile(), "ann")));
    RunFor(1);
    Skip(900);
    Loader().ReturnProfileInfo(true);
    EXPECT_TRUE(Quiet(1));

    TestCloud::Put(server, "ann", {{"lvl", "3"}}, 3, -5);
    Accept();
    // First at the question takes the farm over for good, so the same save is no news afterwards.
    Next().result(First);
    Loader().ReturnProfileInfo(true);
    EXPECT_TRUE(Quiet(1));
}

TEST_F(CloudPreview, ABackupIsNotUploadedBeforeHeHasBeenOfferedTheCloudsSave) {
    Player::OnLoaded.Add<&LogIn>();
    CloseGame();
    Preferences::SetText(PlayerLoaderLocal::Slots[0], "damaged");
    TestCloud::Put(server, "ann", {{"lvl", "2"}}, 2);
    // The question to the cloud fails on this start, so the backup is loaded without an offer, and
    // the uploads have to wait for a later start.
    server.Fail(1, TestCloud::Path);
    OpenGame();
    EXPECT_EQ(Next().title, Language::Get("backup_loaded_title"));
    EXPECT_TRUE(Quiet(1));
    EXPECT_TRUE(TookOneError("from its backup"));

    // Closing the offer decides nothing, so the second round meets it again. Second turns it down,
    // and from the next start his level 3 may replace the cloud's 2.
    for (Button button : {Closed, Second}) {
        Restart();
        DialogRequest offer = Next();
        EXPECT_THAT(offer.message, HasSubstr("Level 2")) << "newer than the backup, though not than what he plays";
        EXPECT_TRUE(offer.queued);
        ProfileUploader::TryUploadProfile(Me());
        RunFor(1);
        EXPECT_EQ(TestCloud::LevelOf(server, "ann"), 2);
        offer.result(button);
    }
    Restart();
    EXPECT_TRUE(RunUntil([&] { return TestCloud::LevelOf(server, "ann") == 3; }));
    EXPECT_TRUE(Quiet(1));
}

TEST_F(CloudPreview, ASaveThatHeTurnsDownMakesRoomForHisOwnFarm) {
    Player::OnLoaded.Add<&LogIn>();
    // Turning it down at once and going back after a look must have the same outcome: at the next
    // start the cloud's 9 gives way to his 3.
    for (bool looksFirst : {false, true}) {
        TestCloud::Put(server, "ann", {{"lvl", "9"}}, 9);
        Loader().ReturnProfileInfo(true);
        Next().result(looksFirst ? First : Second);
        if (looksFirst) Next().result(Third);
        EXPECT_TRUE(Quiet(1));
        Restart();
        EXPECT_TRUE(RunUntil([&] { return TestCloud::LevelOf(server, "ann") == 3; }));
        EXPECT_TRUE(Quiet(1));
    }
}

TEST_F(CloudPreview, ANewFarmIsNotUploadedBeforeHeHasBeenOfferedTheCloudsSave) {
    Player::OnLoaded.Add<&LogIn>();
    enum Begin { FirstStart, AfterAFailedLoad, NewGame };
    for (Begin how : {FirstStart, AfterAFailedLoad, NewGame}) {
        TestCloud::Put(server, "ann", {{"lvl", "1"}}, 1, 500);
        if (how == FirstStart) Player::DeleteFull(), Restart();
        else if (how == AfterAFailedLoad) Remote::BeginNewGame();
        else ASSERT_TRUE(Finish(Remote::CreateNewProfile()));
        // The condition saves as well, so the wait ends once the new farm is loaded and stored.
        ASSERT_TRUE(RunUntil([] { return Me().Loaded() && Me().Save(); }));
        Me().SetLevel(2);
        ProfileUploader::TryUploadProfile(Me());
        RunFor(1);
        EXPECT_EQ(TestCloud::LevelOf(server, "ann"), 1);
        dialogs.clear();  // the offer to one who had just begun
        Restart();
        DialogRequest offer = Next();
        EXPECT_THAT(offer.message, HasSubstr("Level 1"));
        EXPECT_EQ(TestCloud::LevelOf(server, "ann"), 1);
        // The other two rounds leave the offer open. This refusal is what allows the upload
        // checked after the loop.
        if (how == NewGame) offer.result(Second);
    }

    ASSERT_TRUE(Finish(Remote::CreateNewProfile()));
    ASSERT_TRUE(RunUntil([] { return Me().Loaded() && Me().Save(); }));
    Me().SetLevel(4);
    Restart();
    EXPECT_TRUE(RunUntil([&] { return TestCloud::LevelOf(server, "ann") == 4; })) << "The former one has a profile";
    EXPECT_TRUE(Quiet(1));
}

TEST_F(CloudPreview, OnlyAnAnswerTellsThatThereIsNothingToLose) {
    // No text, no save and a save without a level: none of them can be offered, but each is an
    // answer, so the hold is lifted.
    for (const char* answer : {"", "-", "1000:500"}) {
        ProfileUploader::HoldBack();
        server.Answer(200, answer, 1, TestCloud::Path);
        Loader().ReturnProfileInfo(true);
        EXPECT_TRUE(RunUntil([] { return !ProfileUploader::IsHeldBack(); })) << answer;
    }
    // The loop has just lifted the hold, so this failed check must leave it in place by itself.
    server.Fail(1, TestCloud::Path);
    Loader().ReturnProfileInfo(true);
    EXPECT_TRUE(RunUntil([] { return ProfileUploader::IsHeldBack(); }));
}

TEST_F(CloudPreview, TheSavesTimeIsReckonedFromItsAge) {
    // 100 - 40 = 60 seconds before the device's present. Counting by age keeps a difference
    // between the two clocks out of it.
    server.Answer(200, "100:40:5", 1, TestCloud::Path);
    double age = 0;
    Await(Loader().CheckUploadedProfile({&Me(), [&](auto info) { age = Clocks::DateTimeNow() - info->SaveTime; }}));
    EXPECT_NEAR(age, 60, 0.1);
}

TEST_F(CloudPreview, TheQuestionComesBackUntilItIsAnswered) {
    Accept();
    ASSERT_TRUE(RunUntil([] { return Me().Loaded() && Me().Level() == 9; }));
    // The first question comes 5 seconds after the farm has loaded: 4.8 of silence, then within
    // the next 0.5.
    EXPECT_TRUE(Quiet(4.8));
    for (Button button : {Second, Closed}) {
        DialogRequest question = Next(0.5);
        // He takes two seconds to answer. The 15 seconds to the next question must run from his
        // answer and not from when it was asked.
        RunFor(2);
        question.result(button);
        EXPECT_TRUE(Quiet(14.8));
    }
    Next(0.5);  // another dialog takes its place

    // With the interface blocked the question is held back for longer than its 15 seconds and
    // comes after the block is gone.
    InputRestrictions::Block(&Me(), InputRestrictions::Restrictions::UI);
    EXPECT_TRUE(Quiet(20)) << "He could not touch it";
    InputRestrictions::Unblock(&Me());
    EXPECT_THAT(Player::GetSaveBlockerList(), HasSubstr("ProfileLoadedPreview"));
    Next(15).result(Third);
    EXPECT_TRUE(Quiet(20));
    ExpectOwnFarm();

    Me().SetSocialId("bob");
    EXPECT_EQ(Me().UserId(), "bob") << "The preview has left its account behind";
}

TEST_F(CloudPreviewWithServerLoader, TheSaveToComeBackToLeavesTheCloudsAlone) {
    // Two hours ahead of the device's clock, so by time alone the cloud's save would beat the own
    // farm that is to come back.
    const std::string byAClockAhead = ToText(Clocks::DateTimeNow().AddSeconds(7200).ToBinary());
    TestCloud::Put(server, "ann", {{"lvl", "9"}, {std::string(ProfileKey::LastSave), byAClockAhead}}, 9);
    // Third goes first, because First replaces the own farm and leaves nothing to return to.
    for (Button button : {Third, First}) {
        // Empties the count, so what is found below was sent during this preview.
        TestCloud::TakeUploads(server);
        Accept();
        DialogRequest question = Next();
        EXPECT_EQ(Me().Level(), 9);
        EXPECT_EQ(TestCloud::TakeUploads(server), 0);
        EXPECT_EQ(TestCloud::LevelOf(server, "ann"), 9);
        question.result(button);
        RunFor(2);
        if (button == Third) ExpectOwnFarm();
    }
    EXPECT_EQ(StoredLevel(), "9");
}

TEST_F(CloudPreview, NoneStartsWhereGoingBackCouldLoseSomething) {
    Player::CanSave.Add<&Lesson>();
    Accept();
    EXPECT_EQ(floating, Language::Get("preview_not_saved"));
    Player::CanSave.Remove<&Lesson>();

    VisitFriend();
    Accept();
    EXPECT_EQ(floating, Language::Get("preview_visiting"));
    ReturnHome();
    ExpectOwnFarm();

    Accept();
    DialogRequest question = Next();
    // Asking for a second preview is refused and does not disturb the first, whose question still
    // brings him home.
    Loader().DoLoad();
    EXPECT_EQ(floating, Language::Get("preview_running"));
    question.result(Third);
    RunFor(1);
    ExpectOwnFarm();

    Await(Me().Load({}));
    RunFor(1);
    // Once a new farm has been saved it is worth keeping. One that was not saved yet may be
    // replaced even during a lesson, as a test of the file shows further down.
    ASSERT_TRUE(Me().IsNewProfile() && Me().Save());
    Player::CanSave.Add<&Lesson>();
    Accept();
    EXPECT_EQ(floating, Language::Get("preview_not_saved")) << "In his first run he has more than what is saved";
}

TEST_F(CloudPreview, WhatIsPlayedDuringTheDownloadIsKeptHoweverThatEnds) {
    // coins is the number expected after the round: 1 in the first, 2 in the second, as the coin
    // of the first must still be there.
    for (int coins = 1;
         const ProfileDictionary& served : {ProfileDictionary(), ProfileDictionary{{"lvl", "9"}, {"it", "damaged"}}}) {
        Loader().ReturnProfileInfo(true);
        DialogRequest offer = Next();
        // Queued after the offer has come, so this answer goes to the download and not to the
        // question about the save.
        server.Answer(200, served.empty() ? "-" : ServerDataTransfer::PackProfile(served, "ann"), 1, TestCloud::Path);
        offer.result(First);
        // Given while the download is under way. A failed preview that fell back on the stored
        // farm would lose it.
        Give("coins", 1);
        EXPECT_TRUE(Quiet(2.9));
        EXPECT_THAT(Next(2).message, HasSubstr("didn’t load"));
        ExpectOwnFarm();
        EXPECT_EQ(Count("coins"), coins++);
    }
    EXPECT_TRUE(TookOneError("did not load"));
}

TEST_F(CloudPreview, AVisitSavesNothingOfItAndComingHomeEndsIt) {
    Accept();
    DialogRequest question = Next();
    VisitFriend();
    // The preview's block must hold during a visit too, or its level 9 would be stored over the
    // own 3.
    EXPECT_FALSE(Me().Save());
    ReturnHome();
    ExpectOwnFarm();

    Accept();
    ASSERT_TRUE(RunUntil([] { return Me().Loaded() && Me().Level() == 9; }));
    RunFor(1);
    // Answers the question kept from the first preview while a second one is running. First would
    // keep the farm, so it must have no effect here.
    question.result(First);
    EXPECT_EQ(StoredLevel(), "3") << "That question was about the earlier preview";
}

TEST_F(CloudPreview, ItShowsTheSaveOnOfferWhereverTheOwnFarmIsKept) {
    // Moves the own farm to the profile service and waits until it is saved there. The preview
    // must still show the cloud's level 9.
    ASSERT_TRUE(Finish(Remote::CopyToNewProfile()));
    ASSERT_TRUE(RunUntil([] { return RemoteData::Current()->LastSaveId() > 0; }));
    Accept();
    DialogRequest question = Next();
    EXPECT_EQ(Me().Level(), 9);
    question.result(Third);
    RunFor(1);
    ExpectOwnFarm();
}

TEST_F(CloudPreview, OnlyAPreviewedLevel1IsRaisedToTheServers) {
    // The server lists level 9 in both rounds while the profile says 1 or 2. A 1 is shown as 9 and
    // a 2 stays 2. The own level 1 comes back as 1, although it is just as low.
    for (auto [saved, shown] : {std::pair("1", 9), std::pair("2", 2)}) {
        TestCloud::Put(server, "ann", {{"lvl", saved}}, 9);
        Me().SetLevel(1);
        Accept();
        DialogRequest question = Next();
        EXPECT_EQ(Me().Level(), shown);
        question.result(Third);
        RunFor(1);
        EXPECT_EQ(Me().Level(), 1);
    }
}

TEST_F(Transfer, TheFileWinsOverTheDescriptorAndStaysUntilDeleted) {
    StartAtLevel3();
    Disk::Write(FileOf(), "late");
    EXPECT_FALSE(ProfileTransfer::IsOffering()) << "A new game's first lesson would wait for its answer";
    Outdate();
    FindFile();
    // Closing the file's offer must not bring up the descriptor's in its place.
    Next().result(Closed);
    EXPECT_TRUE(Quiet(1));

    Restart();
    Next().result(First);
    DialogRequest question = Next();
    EXPECT_TRUE(question.queued);
    EXPECT_EQ(Me().Level(), 9);
    EXPECT_THAT(Player::GetSaveBlockerList(), HasSubstr("ProfileTransferPreview"));
    question.result(Third);
    EXPECT_TRUE(Quiet(1));
    ExpectOwnFarm();

    // Second at the offer asks once more before it deletes. Second there keeps the file, as the
    // next round's first check shows, and First removes it.
    for (int sure : {Second, First}) {
        EXPECT_TRUE(exists(FileOf()));
        Restart();
        Next().result(Second);
        Next().result(sure);
    }
    EXPECT_FALSE(exists(FileOf()));
    ExpectOwnFarm();
}

TEST_F(Transfer, ADamagedFileChangesNothing) {
    StartAtLevel3();
    // Text that cannot be decoded, a profile packed in another way for another user, and a
    // readable one whose "it" is broken. The file must stay as it was in the three cases.
    for (std::string text : {std::string("%%%"), Base64::Encode(ServerDataTransfer::PackProfile({{"lvl", "9"}}, "x")),
                             PlayerProfile::ToStoredText({{"lvl", "9"}, {"it", "damaged"}})}) {
        FindFile(text);
        Next().result(First);
        EXPECT_THAT(Next().message, HasSubstr("didn’t load"));
        ExpectOwnFarm();
        EXPECT_EQ(Disk::Read(FileOf()), text);
    }
    EXPECT_TRUE(TookOneError("did not load"));
}

TEST_F(Transfer, ANewFarmIsReplacedInTheMiddleOfALesson) {
    Messages::OnDialogRequested.Add<&NoteDialog>();
    // Saving is forbidden from before the start, so this farm has never been stored and has
    // nothing to come back to.
    Player::CanSave.Add<&Lesson>();
    StartPlayer(R"({ "use": "services/ProfilePreviews" })");
    FindFile();
    ASSERT_TRUE(Me().IsNewProfile());
    Next().result(First);
    Next().result(First);
    EXPECT_EQ(StoredLevel(), "9");
    EXPECT_FALSE(exists(FileOf()));
}

TEST_F(Transfer, TheFileGoesOnlyOnceTheFarmIsStored) {
    StartAtLevel3();
    FindFile();
    Next().result(First);
    DialogRequest question = Next();
    // A folder with something in it stands where the preferences write their new file, so storing
    // the farm fails.
    const Disk::Path obstacle = Disk::SaveFolder() / "preferences/data_0.new";
    create_directories(obstacle / "full");
    question.result(First);
    EXPECT_EQ(Next().title, Language::Get("save_failed_title"));
    // The farm is not stored yet, so the file is still the one lasting copy of it. The save that
    // succeeds below removes it.
    EXPECT_TRUE(exists(FileOf()));
    TakeErrors();

    remove_all(obstacle);
    EXPECT_TRUE(Me().Save());
    EXPECT_FALSE(exists(FileOf()));
}

TEST_F(Transfer, AFileThatCannotBeReadEndsTheCheckUnlessAPermissionIsMissing) {
    StartAtLevel3();
    Outdate();
    // A folder under the file's name: it exists but cannot be read. With the permissions in order
    // that ends the check, and the descriptor is not asked for.
    create_directories(FileOf());
    Restart();
    EXPECT_TRUE(Quiet(1));
    EXPECT_TRUE(TookOneError("Can't read"));

    Device::SetCurrent(&strict);
    Restart();
    EXPECT_THAT(Next().message, HasSubstr("outdated"));
    EXPECT_THAT(strict.asked, HasSubstr("READ"));
    // strict belongs to the derived fixture and is destroyed before the base, so the base's device
    // is made current again first.
    Device::SetCurrent(&device);
}

TEST_F(Transfer, OnlyADescriptorThatNamesAnApplicationBringsTheOffer) {
    StartAtLevel3();
    EXPECT_TRUE(Quiet(1));
    // The name becomes part of a file's path, so slashes, double or closing dots and a null
    // character rule it out, as does a value that is empty or not a text.
    for (const char* body :
         {"", "<html>", "[]", R"({"store":"https://x.invalid"})", R"({"to":5})", R"({"to":""})", R"({"to":"../x"})",
          R"({"to":"a/b"})", R"({"to":"a..b"})", R"({"to":"a."})", R"({"to":"a\u0000"})"}) {
        server.Answer(200, body, 1, "/content/");
        Restart();
        EXPECT_TRUE(Quiet(1)) << body;
    }
}

TEST_F(Transfer, TheExportAsksForItsPermissionAndTellsWhenItFails) {
    StartAtLevel3();
    Outdate();
    Device::SetCurrent(&strict);
    Restart();
    Next().result(First);
    EXPECT_THAT(strict.asked, HasSubstr("WRITE"));
    EXPECT_TRUE(strict.openedLinks.empty());
    strict.granted = true;
    // Granting the permission brings the offer back within a fraction of a second.
    DialogRequest offer = Next(0.3);

    // A folder that is not empty takes the file's place, so the export cannot be written.
    create_directories(FileOf("com.new_2") / "in the way");
    offer.result(First);
    EXPECT_EQ(Next().message, Language::Get("transfer_not_written"));
    EXPECT_TRUE(TookOneError("Can't write"));

    remove_all(FileOf("com.new_2"));
    Player::CanSave.Add<&Lesson>();
    // With saving forbidden and the stored farm gone there is nothing to export, and no file may
    // appear.
    Preferences::Delete(PlayerLoaderLocal::Slots[0]);
    offer.result(First);
    EXPECT_FALSE(exists(FileOf("com.new_2")));
    // Two acceptances since the permission was granted, and two links: an export that fails or has
    // nothing to write does not keep him from the store.
    EXPECT_EQ(strict.openedLinks.size(), 2u);
    Device::SetCurrent(&device);
}
