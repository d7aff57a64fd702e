/*
 * Checks that quitting loses no progress, whether a game closes partway through its load, gets a
 * signal or is killed. The village test runs inside the test process and compares stored progress
 * after each closing. The program tests start the real executable on the same save folder, wait
 * until its load has made a backup, then send signals and read the exit code and the stored
 * profile.
 */
#include "app/Startup.h"
#include "core/CoreServices.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/Preferences.h"
#include "game_economy/customers/EntityCustomer.h"
#include "state/profile/PlayerProfile.h"
#include "state/profile/Secrets.h"
#include "support/EntityTest.h"

#include <csignal>
#include <sys/wait.h>

namespace {

ProfileDictionary StoredProfile() {
    // The last writer may have been another process, so the files are read anew.
    Preferences::Reload();
    return PlayerProfile::FromStoredText(Preferences::GetText("data_0"));
}

class SlowQuittingTheVillage : public EntityTest {
protected:
    static bool Stands() { return Player::Current() && Me().Loaded() && !Entities().IsLoading(); }
    static void OpenVillage() {
        CoreServices::Start();
        Scenes::Load(Startup::GameScene);
    }
    // Without the places of animals, which walk, and the visits of customers, who come and go.
    static std::string Progress() {
        ProfileDictionary profile = StoredProfile();
        JsonObject entities = JsonObject::FromJson(profile["en"]);
        for (const JsonValue& record : entities.GetArray("e")) {
            for (auto key : {"px", "pz", "f"})
                if (JsonObject place = record["cm"]["MAP"].AsObject(); place.Has(key)) place.Remove(key);
            const EntityData* kind = EntityDatabase::Instance()[record.AsObject().Get("sId", 0)];
            // Records of an unknown kind stay in the comparison whole.
            if (!kind || !kind->BehavesAs<EntityCustomer>()) continue;
            for (auto key : {"st", "nxt"}) record.AsObject().Remove(key);
        }
        return profile["lvl"] + profile["it"] + entities.ToJson();
    }
};

// The program itself on the test's save folder, with a window that nobody sees.
class RunningGame {
public:
    RunningGame() : process(fork()) {
        // The parent returns here; the child goes on to turn into the program.
        if (process != 0) return;
        setenv("DISPLAY", "none", true);
        setenv("SDL_VIDEODRIVER", "offscreen", true);
        setenv("FARM_SECRETS", (Disk::SaveFolder() / "secrets.json").c_str(), true);
        // Ignored signals stay ignored across exec, so the program must be given the defaults.
        for (int signal : {SIGINT, SIGHUP, SIGPIPE}) std::signal(signal, SIG_DFL);
        std::string program = Disk::ProgramFolder() / "play";
        execl(program.c_str(), "play", "--size", "160x90", "--saves", Disk::SaveFolder().c_str(), nullptr);
        // Reached only when the program can't be started.
        _exit(127);
    }
    ~RunningGame() {
        // Skipped once ExitCode has run, as that sets process to 0; a child can be waited for just
        // once.
        if (process > 0) Send(SIGKILL), ExitCode();
    }

    void Send(int signal) const { kill(process, signal); }
    // -1 when it was killed.
    int ExitCode() {
        int status = 0;
        waitpid(std::exchange(process, 0), &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

private:
    pid_t process;
};

class SlowQuittingTheProgram : public PlayerTest {
protected:
    SlowQuittingTheProgram() {
        Secrets::Put(PlayerProfile::SoleSecret, "");
        Disk::Write(Disk::SaveFolder() / "secrets.json", "{}");
        StartPlayer();
        CloseGame();
    }

    // A game that has loaded makes a backup.
    static bool AwaitLoad() {
        Disk::Path backup = Disk::SaveFolder() / "preferences/data_1";
        // Up to 1200 × 50 ms, a minute. Removing the backup also lets the next call wait for a new
        // one.
        for (int tries = 0; tries < 1200; ++tries, std::this_thread::sleep_for(std::chrono::milliseconds(50)))
            if (remove(backup)) return true;
        return false;
    }
};

}

TEST_F(SlowQuittingTheVillage, AtNoFrameOfItsLoadLosesAnythingAlsoWithTheClockSetBack) {
    StartGame();
    ASSERT_TRUE(RunUntil(Stands));
    Give("coins", 77);
    Create("bakery", {12, 0, 12});
    CloseGame();
    const std::string progress = Progress();

    bool stood = false;
    // Closes after 0, 1, 2 and more frames, until the village stood before closing.
    for (int frames = 0; !stood; ++frames) {
        Clock::Skip(-40 * 86'400);
        OpenVillage();
        Frames(frames);
        stood = Stands();
        CloseGame();
        ASSERT_EQ(Progress(), progress) << "after " << frames << " frames";
    }
}

TEST_F(SlowQuittingTheProgram, BySignalSavesFirst) {
    // The constructor played session 1, so the three programs store 2, 3 and 4.
    for (int session = 2; int signal : {SIGTERM, SIGINT, SIGHUP}) {
        RunningGame game;
        ASSERT_TRUE(AwaitLoad());
        // This signal must not end the game; if it did, ExitCode would give -1.
        game.Send(SIGPIPE);
        game.Send(signal);
        EXPECT_EQ(game.ExitCode(), 0) << strsignal(signal);
        EXPECT_EQ(StoredProfile()["sno"], ToText(session++)) << strsignal(signal);
    }
}

TEST_F(SlowQuittingTheProgram, ASecondGameIsRefusedUntilTheFirstHasGoneHoweverItWent) {
    std::optional<RunningGame> game(std::in_place);
    ASSERT_TRUE(AwaitLoad());
    EXPECT_EQ(RunningGame().ExitCode(), 2);
    // emplace first destroys the running game, which kills it and waits. The claim on the folder
    // must therefore end with the process, without any cleanup of its own.
    game.emplace();
    EXPECT_TRUE(AwaitLoad());
}
