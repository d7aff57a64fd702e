/*
 * Checks how a profile is encoded, encrypted, stored and recovered, from single bytes up to whole
 * games that get killed. Many tests begin with PlayThreeSessions, harm the slot files between
 * CloseGame and OpenGame, and then compare the level loaded, the errors taken and the bytes left
 * on disk. data_0 is the current save, data_1 and data_2 the backups, older by one session each.
 * System faults come from a file size limit and from a replaced read(), both of which work on the
 * whole process.
 */
#include "core/Messages.h"
#include "engine/system/AppWindow.h"
#include "engine/system/Preferences.h"
#include "engine/system/Random.h"
#include "state/Notebook.h"
#include "state/profile/Base64.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/PlayerProfile.h"
#include "state/profile/Secrets.h"
#include "state/profile/ZipFile.h"
#include "support/PlayerTest.h"

#include <csignal>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <sys/wait.h>

namespace {

// An empty text, quotes and letters beyond ASCII must all come through the archive unchanged.
const ProfileDictionary sample = {{"lvl", "7"}, {"qm", ""}, {"sm", R"({"name":"Фёкла","friends":[1,2,3]})"}};

class ProfileStorage : public PlayerTest {
protected:
    static Disk::Path FileOf(std::string_view slot) { return Disk::SaveFolder() / "preferences" / slot; }
    // Half a file still exists, so the game meets a damaged copy and not a missing one.
    static void CutShort(std::string_view slot) { resize_file(FileOf(slot), file_size(FileOf(slot)) / 2); }
    static std::string LevelIn(std::string_view slot) {
        return PlayerProfile::FromStoredText(Preferences::GetText(slot))["lvl"];
    }
    // Opens, and one of its sections doesn't.
    static std::string WithATornSection(std::string_view slot) {
        ProfileDictionary profile = PlayerProfile::FromStoredText(Preferences::GetText(slot));
        profile["nb"] = R"({"t":"cut o)";
        // The callers write the slot file directly, so what Preferences has read must not linger.
        Preferences::Reload();
        // A slot file is the line "text" followed by the stored profile. The archive is intact
        // here, so the fault shows only when the section is read.
        return "text\n" + PlayerProfile::ToStoredText(profile);
    }
    // Leaves the profile at level 3, and its backups at 2 and 1.
    void PlayThreeSessions() {
        StartPlayer();
        // Each start moves the copies on: level 1 goes to data_1 and then data_2, level 2 to
        // data_1, and closing leaves 3 in data_0.
        for (int level : {2, 3}) {
            Restart();
            Me().SetLevel(level);
        }
        CloseGame();
    }
};
using Archive = ProfileStorage;
using SlowProfileStorage = ProfileStorage;

// As on a full disk, files can be made and nothing fits into them.
class FullDisk {
public:
    FullDisk() {
        // By default this signal would end the process at the first write past the limit. Ignored,
        // it lets the write fail with an error the game can handle.
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit drops, to 10 bytes. The hard one stays, or the destructor could not
        // raise it again.
        rlimit tiny{10, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &tiny);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

private:
    rlimit before;
};

std::vector<std::string> dialogs;
void NoteDialog(const DialogRequest& request) { dialogs.push_back(request.title); }
// Puts a failed load into the same list as the dialogs, so one expectation rules out both a wrong
// message and a failure.
void NoteFailure(Player& player, bool) {
    if (!player.Loaded()) dialogs.push_back("It failed");
}

// The next reading of this file fails.
const char* failingOnce = nullptr;

}

// Takes the place of the C library's, also for the game.
extern "C" [[gnu::visibility("default")]] ssize_t read(int descriptor, void* bytes, size_t count) {
    // read() knows just a descriptor, so the name comes from the link that /proc keeps for it.
    // Folders are not compared.
    if (failingOnce && std::filesystem::read_symlink(Format("/proc/self/fd/{0}", descriptor)).filename() == failingOnce)
        return failingOnce = nullptr, errno = EIO, -1;
    // Goes straight to the kernel; calling read() here would call this function again.
    return syscall(SYS_read, descriptor, bytes, count);
}

TEST(Base64, SpeaksTheStandard) {
    // One and two bytes over a multiple of three need two and one "=". The last pair yields both
    // "/" and "+".
    for (auto [bytes, text] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foob\xff\xfe", "Zm9vYv/+"}}) {
        EXPECT_EQ(Base64::Encode(bytes), text);
        EXPECT_EQ(Base64::Decode(text), bytes);
    }
    EXPECT_EQ(Base64::Decode("Zm9v\r\nYg==\n"), "foob");
    // One letter too many, padding before a letter, and a character outside the alphabet.
    for (auto text : {"Zm9vY", "Zm=9", "Zm9*"}) EXPECT_FALSE(Base64::Decode(text)) << text;
}

TEST_F(Archive, OpensWithAPlainUnzipAndOnlyWithThePassword) {
    std::string bytes = *Base64::Decode(PlayerProfile::ToStoredText(sample));
    std::string folder = Disk::SaveFolder();
    Disk::Write(folder + "/profile.zip", bytes);
    // The password is spelled out, so a change in how GetPassword builds it fails here; stored
    // profiles would no longer open either.
    ASSERT_EQ(std::system(Format("cd {0} && unzip -q -P '0123456789only-for-tests!' profile.zip", folder).c_str()), 0);
    for (const auto& [key, text] : sample) EXPECT_EQ(Disk::Read(Format("{0}/{1}.txt", folder, key)), text);

    ZipFile file;
    EXPECT_TRUE(file.Load(bytes, PlayerProfile::GetPassword(Player::Sole())));
    EXPECT_EQ(file.Entries(), sample);
    // The same object held the entries a moment ago; a refused load must also clear them.
    EXPECT_FALSE(file.Load(bytes, "a guess"));
    EXPECT_TRUE(TookOneError("Error reading zip file:\n"));
    EXPECT_TRUE(file.Entries().empty());
}

TEST_F(Archive, NoDamagedByteAndNoCutGivesAnotherProfile) {
    const std::string bytes = ZipFile::Save(sample, "key");
    // Accepts a load that gives exactly the sample or a refusal that leaves nothing. Success with
    // altered entries is what it catches.
    auto isRefusedOrWhole = [](const std::string& damaged) {
        ZipFile file;
        return file.Load(damaged, "key") ? file.Entries() == sample : file.Entries().empty();
    };
    for (size_t i = 0; i < bytes.size(); ++i) {
        std::string flipped = bytes;
        // One bit per byte, moving along: bit 0 in byte 0, bit 1 in byte 9.
        flipped[i] ^= char(1 << i % 8);
        EXPECT_TRUE(isRefusedOrWhole(flipped)) << "byte " << i;
        EXPECT_TRUE(isRefusedOrWhole(bytes.substr(0, i))) << "cut at " << i;
    }
    // The refusals report errors, which are expected here and would otherwise be left over.
    TakeErrors();
}

TEST_F(Archive, OpensAsLongAsItsEntriesAreWhole) {
    const std::string bytes = ZipFile::Save(sample, "key");
    // Signatures of the zip format: the header before an entry's data, and its record in the
    // central directory.
    const size_t entry = bytes.find("PK\3\4"), directory = bytes.find("PK\1\2");
    // Times, sizes and check sums that stand in two places, and rights.
    for (size_t place : {entry + 10, entry + 14, entry + 18, directory + 14, directory + 40}) {
        std::string odd = bytes;
        odd[place] ^= 1;
        ZipFile file;
        EXPECT_TRUE(file.Load(odd, "key")) << place;
        EXPECT_EQ(file.Entries(), sample);
    }
}

TEST_F(Archive, NeitherPacksNorUnpacksWithoutEnd) {
    // Either half fits alone, but two of them exceed the limit by at least one byte.
    const std::string half(ZipFile::MaxUnpackedBytes / 2 + 1, ' ');
    EXPECT_THROW(ZipFile::Save({{"a", half}, {"b", half}}, "key"), std::length_error);
    // One entry that the directory lists twice.
    std::string bytes = ZipFile::Save({{"a", half}}, "key");
    // Only one entry was packed, so everything from the directory to the end record is that
    // entry's record.
    const size_t directory = bytes.find("PK\1\2"), end = bytes.find("PK\5\6"), length = end - directory;
    // The end record counts the entries twice, at 8 and at 10. Both low bytes go from 1 to 2.
    for (size_t count : {8, 10}) bytes[end + count] = 2;
    // The directory's size, doubled. Only its low byte is set, so two records must stay under 256
    // bytes.
    bytes[end + 12] = char(length * 2);
    // Comes last, since it pushes the end record away from the offsets used above.
    bytes.insert(end, bytes.substr(directory, length));
    EXPECT_FALSE(ZipFile().Load(bytes, "key"));
    EXPECT_TRUE(TookOneError("holds too much"));
}

TEST_F(ProfileStorage, BackupsMoveOnOnlyAtTheStartOfTheGame) {
    PlayThreeSessions();
    OpenGame();
    // Opening made the backups 3 and 2. Had the two reloads moved them as well, level 4 would
    // stand in all three.
    Me().SetLevel(4);
    SaveAndReload();
    SaveAndReload();
    EXPECT_THAT((std::array{LevelIn("data_0"), LevelIn("data_1"), LevelIn("data_2")}),
                testing::ElementsAre("4", "3", "2"));
}

TEST_F(ProfileStorage, ADamagedCopyGivesWayToTheNextOlder) {
    PlayThreeSessions();
    CutShort("data_0");
    const auto damaged = Disk::Read(FileOf("data_0"));
    OpenGame();
    EXPECT_TRUE(TookOneError("backup data_1"));
    EXPECT_EQ(Me().Level(), 2);
    // The backups stayed put; had they moved on, the 1 would have been pushed out.
    EXPECT_EQ(LevelIn("data_2"), "1");

    CloseGame();
    EXPECT_EQ(Disk::Read(FileOf("data_0.unread")), damaged);
    // With no data_0 and a damaged data_1 the game must still reach data_2 and not begin a new
    // farm.
    remove(FileOf("data_0"));
    CutShort("data_1");
    OpenGame();
    EXPECT_TRUE(TookOneError("backup data_2"));
    EXPECT_EQ(Me().Level(), 1);
}

TEST_F(ProfileStorage, WhatCannotBeOpenedIsNeverWrittenOver) {
    PlayThreeSessions();
    // No copy opens with the wrong secret. The load must fail as a whole, since a new profile
    // would be saved over good files.
    Secrets::Put(PlayerProfile::SoleSecret, "mistyped");
    OpenGame();
    EXPECT_EQ(Me().LoadingPhase(), Player::LoadPhase::Failed);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::Not(testing::HasSubstr("mistyped"))));
    EXPECT_FALSE(Me().Save(true));

    Secrets::Put(PlayerProfile::SoleSecret, "only-for-tests");
    Restart();
    EXPECT_EQ(Me().Level(), 3);
}

TEST_F(ProfileStorage, AFileThatCannotBeReadIsNotAMissingOne) {
    // A folder in the file's place exists but can't be read. Taking it for missing would start a
    // new farm.
    create_directories(FileOf("data_0"));
    EXPECT_ANY_THROW(StartPlayer());
    EXPECT_TRUE(TookOneError("No stored profile can be read"));
}

TEST_F(ProfileStorage, APassingReadErrorCostsNoPlay) {
    Secrets::Put(PlayerProfile::SoleSecret, "");
    PlayThreeSessions();
    Messages::OnDialogRequested.Add<&NoteDialog>();
    for (int level = 3; const char* file : {"data_0", "device-key"}) {
        failingOnce = file;
        OpenGame();
        // Shows that the fault was really met; without it the round would prove nothing.
        EXPECT_FALSE(failingOnce) << file;
        EXPECT_EQ(Me().Level(), level) << file;
        Me().SetLevel(++level);
        CloseGame();
    }
    EXPECT_THAT(dialogs, testing::IsEmpty());
}

TEST_F(ProfileStorage, EachFallToABackupIsToldAndKeepsWhatCouldNotBeRead) {
    PlayThreeSessions();
    Messages::OnDialogRequested.Add<&NoteDialog>();
    Player::OnLoadFinished.Add<&NoteFailure>();
    const std::string whole = *Disk::Read(FileOf("data_0"));
    // A wrong first character, an empty file, a cut one, and an archive that opens but holds a
    // torn section.
    const std::pair<const char*, std::string> mishaps[] = {{"data_0.unread", "?" + whole},
                                                           {"data_0.unread2", ""},
                                                           {"data_0.unread3", whole.substr(0, 99)},
                                                           {"data_0.unread4", WithATornSection("data_0")}};
    for (const auto& [aside, bytes] : mishaps) {
        Disk::Write(FileOf("data_0"), bytes);
        OpenGame();
        EXPECT_TRUE(TookOneError("backup data_1"));
        EXPECT_EQ(Me().Level(), 2);
        // The reload must not tell of the same fall again, so one dialog is expected for both
        // loads.
        SaveAndReload();
        EXPECT_THAT(std::exchange(dialogs, {}), testing::ElementsAre("An earlier save was loaded"));
        CloseGame();
    }
    // Checked after all rounds: a later fall takes the next free name and leaves the earlier files
    // alone.
    for (const auto& [aside, bytes] : mishaps) EXPECT_EQ(Disk::Read(FileOf(aside)), bytes);
}

TEST_F(ProfileStorage, ADeletionThatStopsHalfwayBringsNoOlderFarmBack) {
    PlayThreeSessions();
    ASSERT_EQ(LevelIn("data_1"), "2");
    remove(FileOf("data_1"));
    // A folder with something in it can't be removed like a file, so the deletion gets stuck at
    // data_1.
    create_directories(FileOf("data_1") / "in the way");
    Player::DeleteFull();
    EXPECT_TRUE(TookOneError("Can't delete"));
    // The oldest copy goes first. A deletion that stops midway then leaves the newest farm, not an
    // outdated one.
    EXPECT_TRUE(exists(FileOf("data_0")));
    EXPECT_FALSE(exists(FileOf("data_2")));
    remove_all(FileOf("data_1"));
}

TEST_F(ProfileStorage, AFarmThatDidNotLoadOutlastsWhateverTakesItsPlace) {
    PlayThreeSessions();
    std::map<std::string, std::string> farm;
    for (std::string_view slot : PlayerLoaderLocal::Slots) farm.emplace(slot, WithATornSection(slot));
    const std::function<void()> mishaps[] = {
        [] { Player::DeleteFull(); },
        [] { Me().Loader()->Save(Me(), sample); },
        [] { Me().Loader()->Delete(Me()); },
    };
    for (int copy = 1; const auto& takeItsPlace : mishaps) {
        for (const auto& [slot, bytes] : farm) Disk::Write(FileOf(slot), bytes);
        OpenGame();
        EXPECT_EQ(Me().LoadingPhase(), Player::LoadPhase::Failed);
        EXPECT_FALSE(TakeErrors().empty());
        takeItsPlace();
        // Empties the slots after each of the three ways, and must spare the files set aside.
        Player::DeleteFull();
        CloseGame();
        for (const auto& [slot, bytes] : farm) {
            EXPECT_FALSE(exists(FileOf(slot)));
            // The rounds give "data_0.unread", "data_0.unread2" and "data_0.unread3".
            const std::string aside = slot + ".unread" + (copy > 1 ? ToText(copy) : "");
            EXPECT_TRUE(Disk::Read(FileOf(aside)) == bytes) << aside;
        }
        ++copy;
    }
}

TEST_F(ProfileStorage, TheFarmIsSavedWhenTheDisplayGoes) {
    StartPlayer().SetLevel(2);
    AppWindow::OnDisplayLost();
    // Forces a fresh reading, so the level comes from the disk and not from memory.
    Preferences::Reload();
    EXPECT_EQ(LevelIn("data_0"), "2");
}

TEST_F(ProfileStorage, ABackupThatCannotBeWrittenHoldsNoSaveUp) {
    PlayThreeSessions();
    // Blocks the name under which the backup is first written; data_0 has its own and must not
    // suffer.
    create_directories(FileOf("data_2.new") / "in the way");
    OpenGame();
    Me().SetLevel(4);
    EXPECT_TRUE(Me().Save());
    Preferences::Reload();
    EXPECT_EQ(LevelIn("data_0"), "4");
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("data_2")));
}

TEST_F(ProfileStorage, ThePlayerIsToldOnceWhileAutosavesFail) {
    StartPlayer();
    Messages::OnDialogRequested.Add<&NoteDialog>();
    for (int times : {1, 2}) {
        {
            FullDisk full;
            // Each frame lasts longer than the 180 seconds between autosaves, so both try and
            // fail, with one dialog between them.
            Frames(2, 181);
        }
        // A save that succeeds ends the spell, and the next failure is told again: two dialogs
        // after the second round.
        Frames(1, 181);
        EXPECT_EQ(dialogs, std::vector<std::string>(times, "Your farm wasn’t saved"));
    }
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("Can't write")));
}

TEST_F(ProfileStorage, AFullDiskLeavesTheFormerProfile) {
    StartPlayer().SetLevel(2);
    Me().Save();
    Me().SetLevel(3);
    {
        FullDisk full;
        EXPECT_FALSE(Me().Save());
        // The save on closing fails as well, so the game opens with level 2 from before.
        Restart();
    }
    EXPECT_EQ(Me().Level(), 2);
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("Can't write")));
    Me().SetLevel(4);
    Restart();
    EXPECT_EQ(Me().Level(), 4);
}

TEST_F(ProfileStorage, WithoutSecretsTheDeviceUsesAKeyOfItsOwnAndKeepsIt) {
    Secrets::Put(PlayerProfile::SoleSecret, "");
    StartPlayer().SetLevel(2);
    {
        FullDisk full;
        EXPECT_FALSE(Me().Save()) << "A key that isn't stored must lock nothing";
    }
    TakeErrors();
    Restart();
    EXPECT_EQ(Me().Level(), 2);
    std::string key = Player::Sole();
    EXPECT_GE(key.size(), 32u);

    CloseGame();
    // A secret that appears later must not shut out a profile locked with the device's key.
    Secrets::Put(PlayerProfile::SoleSecret, "set up later");
    OpenGame();
    EXPECT_EQ(Me().Level(), 2);

    Player::DeleteFull();
    EXPECT_EQ(Secrets::DeviceKey(), key);
}

// Each save holds its number in three places; the game tells of every save that it has completed.
TEST_F(SlowProfileStorage, AGameKilledAtAnyMomentLoadsTheOldProfileOrTheNew) {
    // Random letters keep the saved file large, which gives a kill time to land within a save.
    std::string filler(100'000, ' ');
    for (char& letter : filler) letter = char(Random::Range('a', 'z'));
    auto save = [&](int number) {
        Me().SetLevel(number);
        Items().Coins().SetCount(number);
        Notebook::Current()->text = filler + ToText(number);
        return Me().Save(true);
    };
    StartPlayer();
    save(1);

    // Times one opening and three saves, to scale the random delay before each kill.
    auto began = std::chrono::steady_clock::now();
    Restart();
    for (int i = 0; i < 3; ++i) save(1);
    std::chrono::duration<double> lifetime = std::chrono::steady_clock::now() - began;

    int completed = 1, killedInASave = 0;
    for (int round = 0; round < 300; ++round) {
        CloseGame();
        int told[2];
        ASSERT_EQ(pipe(told), 0);
        pid_t game = fork();
        ASSERT_GE(game, 0);
        if (game == 0) {
            // The child saves ever higher numbers and reports each through the pipe after its
            // save. _exit keeps it from running the rest of the tests.
            Guarded(nullptr, [&] {
                OpenGame();
                for (int number = completed + 1; save(number) && write(told[1], &number, sizeof number) > 0;) ++number;
            });
            _exit(1);
        }
        // While the parent held this end open, the reading below would never come to an end.
        close(told[1]);
        std::this_thread::sleep_for(lifetime * Random::Value());
        kill(game, SIGKILL);
        int status = 0;
        waitpid(game, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "The game ended by itself";
        const int before = completed;
        // Leaves the last reported number in completed, or the former one if the game got no save
        // done.
        while (read(told[0], &completed, sizeof completed) > 0) {
        }
        close(told[0]);
        // Half of the games get to save, however busy the machine becomes meanwhile.
        lifetime *= completed == before ? 1.05 : 0.95;
        // A leftover new file means that the kill fell into the writing.
        killedInASave += exists(FileOf("data_0.new"));

        OpenGame();
        ASSERT_TRUE(Me().Loaded());
        ASSERT_THAT(TakeErrors(), testing::IsEmpty()) << "A backup was needed";
        // One more is right too: the save may have been finished and its number not yet sent.
        ASSERT_THAT(Me().Level(), testing::AnyOf(completed, completed + 1));
        killedInASave += Me().Level() != completed;
        completed = Me().Level();
        ASSERT_EQ(Count("coins"), completed);
        ASSERT_TRUE(Notebook::Current()->text == filler + ToText(completed));
        ASSERT_NO_THROW(LevelIn("data_1"); LevelIn("data_2"));
    }
    EXPECT_GT(completed, 10);
    EXPECT_GT(killedInASave, 0) << "No kill met the moment of writing";
}
