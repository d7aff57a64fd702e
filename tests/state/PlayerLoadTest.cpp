/*
 * Takes a player profile through loads, saves, pauses, visits and version changes, and checks both
 * what listeners hear and what ends up stored. The listeners are free functions that append to one
 * shared list, heard; reading it through Heard() empties it, so an expectation covers just what
 * came since the one before. Texts for LoadWith and VisitFriend are laid out as raw profile keys,
 * which lets a test feed in torn or unknown sections.
 */
#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"
#include "engine/system/Clock.h"
#include "state/Notebook.h"
#include "state/player/PlayerData.h"
#include "state/player/VCReactor.h"
#include "state/profile/PlayerProfile.h"
#include "support/PlayerTest.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr double hour = 3600;
std::vector<std::string> heard;

std::vector<std::string> Heard() { return std::exchange(heard, {}); }
// Gives "BeforeLoad first" for a new profile and "BeforeLoad" for a stored one.
void NotePhase(Player& player, bool first) { heard.push_back(ToText(player.LoadingPhase()) + (first ? " first" : "")); }
// Fills in the two phases that the four player events don't tell of, BeforeDeserialize and
// Deserialize.
void NoteStep(Notebook& section) { heard.push_back(ToText(section.GetPlayer()->LoadingPhase())); }
void Note() { heard.push_back("raised"); }
void Fail() { throw std::runtime_error("A listener fell"); }
// The comma clears the flag first and then returns the name that GetSaveBlockerList shows. Allow
// leaves the flag alone, and its empty name adds no line there.
std::string Block(bool& allowed) { return allowed = false, "Tutorial"; }
std::string Allow(bool&) { return ""; }

class PlayerLoad : public PlayerTest {
protected:
    static void ListenToLoads() {
        for (auto* event : {&Player::OnBeforeLoad, &Player::OnLoaded, &Player::OnAfterLoaded, &Player::OnLoadFinished})
            event->Add<&NotePhase>();
        Notebook::OnStep.Add<&NoteStep>();
    }
    static Notebook& Notes() { return *Notebook::Current(); }
    // Reads raw text from the profile dictionary, so it also reaches keys such as "stray" and
    // "future" that the tests can ask no section about.
    static std::string Fact(std::string_view key) {
        return std::string(ProfileText(Player::GetLastLoadedProfile(), key));
    }
};
using PlayerSave = PlayerLoad;
using PlayerVersions = PlayerLoad;

}

struct NotedPack : VCPackBase {
    RECORD(NotedPack, VCPackBase)
};
FIELDS(NotedPack)

class NotingReactor : public VCReactor<NotedPack> {
    // Records the version of a pack instead of changing the player, so heard shows which packs
    // were applied and in which order.
    OBJECT(NotingReactor, Component)
    void ApplyPack(Player&, const NotedPack& pack) override { heard.push_back(ToText(pack.UpdateTo)); }
};
FIELDS(NotingReactor, Packs)

TEST_F(PlayerLoad, GoesThroughItsPhasesWhateverListenersDo) {
    // Added ahead of NotePhase on the same event: "Load first" in the list then proves that a
    // throwing listener stops neither the next listener nor the later phases.
    Player::OnLoaded.Add<&Fail>();
    ListenToLoads();
    EXPECT_TRUE(StartPlayer().IsNewProfile());
    EXPECT_THAT(Heard(), ElementsAre("BeforeLoad first", "BeforeDeserialize", "Deserialize", "Load first",
                                     "AfterLoad first", "Success first"));
    EXPECT_TRUE(TookOneError("A listener fell"));

    Player::OnLoaded.Remove<&Fail>();
    SaveAndReload();
    EXPECT_FALSE(Me().IsNewProfile());
    EXPECT_THAT(Heard(), ElementsAre("BeforeLoad", "BeforeDeserialize", "Deserialize", "Load", "AfterLoad", "Success"));
}

TEST_F(PlayerLoad, ASecondLoadTakesThePlaceOfTheRunningOne) {
    StartPlayer();
    Me().Load({{"nb", R"({"t":"given up"})"}, {"stray", "1"}});
    // Lets the first load get under way without finishing. While it runs even a forced save is
    // refused.
    Frames(2);
    EXPECT_FALSE(Me().Save(true));
    Player::OnLoadFinished.Add<&Note>();
    Await(Me().Load({{"nb", R"({"t":"kept"})"}}));
    EXPECT_EQ(Notes().text, "kept");
    EXPECT_EQ(Fact("stray"), "");
    // One finish for two loads: the one given up doesn't raise the event.
    EXPECT_EQ(Heard().size(), 1u);
}

TEST_F(PlayerLoad, WhenLoadedWaitsOnlyForAnEventThatIsStillToCome) {
    StartPlayer();
    auto gone = Make<Object>();
    RoutineHandle load = Me().Load();
    Me().WhenLoaded(&Me(), Note);
    // The owner is gone before the event comes, so its callback must be dropped and just one of
    // the two notes arrives.
    Me().WhenLoaded(gone, Note);
    gone.Reset();
    RunUntil([] { return Me().LoadingPhase() == Player::LoadPhase::Deserialize; });
    EXPECT_THAT(Heard(), IsEmpty());
    Frames();
    EXPECT_EQ(Heard().size(), 1u);
    // The load is still running but its event has passed, so the callback runs at once, with no
    // frame in between.
    Me().WhenLoaded(&Me(), Note);
    EXPECT_EQ(Heard().size(), 1u);
    Await(load);
    // Callbacks serve a single load; this further one must not call them again.
    SaveAndReload();
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(PlayerLoad, AFailedSectionLetsTheOthersLoadAndBlocksEverySave) {
    StartPlayer();
    Notes().text = "dear diary";
    Give("coins", 7);
    Me().Save();
    Notes().fails = true;
    Await(Me().Load());
    EXPECT_TRUE(TookOneError("Notebook Deserialize: A page is torn"));
    EXPECT_EQ(Me().LoadingPhase(), Player::LoadPhase::Failed);
    EXPECT_EQ(Count("coins"), 7);
    // Makes 8 coins in memory. The refused save keeps them off the disk, and the restart finds 7
    // and the untouched diary.
    Give("coins", 1);
    EXPECT_FALSE(Me().Save(true));
    Restart();
    EXPECT_EQ(Notes().text, "dear diary");
    EXPECT_EQ(Count("coins"), 7);

    // The text ends inside an open string, so it already fails as JSON, one phase earlier than the
    // torn page above.
    LoadWith({{"nb", R"({"t":"cut o)"}});
    EXPECT_TRUE(TookOneError("Notebook BeforeDeserialize"));
    EXPECT_FALSE(Me().Save(true));
}

TEST_F(PlayerLoad, OnlyARaisedLevelIsALevelUp) {
    Player::OnLevelUp.Add<&Fail>();
    Player::OnLevelUp.Add<&Note>();
    StartPlayer().SetLevel(4);
    EXPECT_TRUE(TookOneError("Error while OnLevelUp A listener fell"));
    // Neither the same level, nor a lower one, nor loading level 3 counts; the single note is from
    // the rise to 4.
    Me().SetLevel(4);
    Me().SetLevel(3);
    Restart();
    EXPECT_EQ(Me().Level(), 3);
    EXPECT_EQ(Heard().size(), 1u);
}

TEST_F(PlayerSave, KeepsWhatItCannotWrite) {
    StartPlayer();
    LoadWith({{"nb", R"({"t":"old"})"}, {"future", R"({"x":1})"}});
    Notes().text = "new";
    Notes().fails = true;
    Give("coins", 5);
    Restart();
    EXPECT_TRUE(TookOneError("The pen broke"));
    // The section that threw keeps its stored text while the coins beside it are written anew.
    EXPECT_EQ(Notes().text, "old");
    EXPECT_EQ(Count("coins"), 5);
    EXPECT_EQ(Fact("future"), R"({"x":1})");
}

TEST_F(PlayerSave, BlockersStopAllButAForcedSave) {
    StartPlayer();
    Player::OnSaved.Add<&Note>();
    EXPECT_EQ(Player::GetSaveBlockerList(), "");
    Player::CanSave.Add<&Block>();
    Player::CanSave.Add<&Allow>();
    EXPECT_FALSE(Me().Save());
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_TRUE(Me().Save(true));
    EXPECT_EQ(Heard().size(), 1u);
    EXPECT_EQ(Player::GetSaveBlockerList(), "Save Blockers: \nTutorial");
}

TEST_F(PlayerSave, HappensEveryThreeMinutesAndAroundAPause) {
    StartPlayer();
    Player::OnSaved.Add<&Note>();
    // 179 frames of one second stay under the 180 of the interval; two more cross it.
    Frames(179, 1);
    EXPECT_THAT(Heard(), IsEmpty());
    Frames(2, 1);
    EXPECT_EQ(Heard().size(), 1u);

    // Two saves per round, around the pause. 170 seconds away continue the session, 190 begin the
    // next.
    for (auto [away, session] : {std::pair{170, "1"}, {190, "2"}}) {
        FrameLoop::Pause(true);
        Clock::Skip(away);
        FrameLoop::Pause(false);
        EXPECT_EQ(Heard().size(), 2u);
        EXPECT_EQ(Fact("sno"), session);
    }
    Restart(hour);
    SaveAndReload();
    EXPECT_EQ(Fact("sno"), "3");
    // 179 + 2 seconds of frames; the pauses and the hour between the games don't count.
    EXPECT_EQ(Fact("time"), "181");
}

TEST_F(PlayerSave, AnAutosaveThatWasBlockedIsMadeUpFor) {
    StartPlayer();
    Player::OnSaved.Add<&Note>();
    Player::CanSave.Add<&Block>();
    Frames(200, 1);
    EXPECT_THAT(Heard(), IsEmpty());
    Player::CanSave.Remove<&Block>();
    // The overdue save comes as soon as the blocker is gone, not a whole interval later.
    Frames(2, 1);
    EXPECT_EQ(Heard().size(), 1u);
}

TEST_F(PlayerSave, ADeletedProfileIsNotWrittenBack) {
    StartPlayer();
    Give("coins", 5);
    Restart();
    Player::DeleteFull();
    Restart();
    EXPECT_TRUE(Me().IsNewProfile());
    EXPECT_EQ(Count("coins"), 0);
}

TEST_F(PlayerSave, AVisitKeepsGiftsAndNothingOfTheFriend) {
    StartPlayer();
    Notes().text = "mine";
    Player::OnActiveChanged.Add<&Note>();
    Player& host = VisitFriend({{"lvl", "9"}, {"nb", R"({"t":"theirs"})"}});
    EXPECT_EQ(host.Level(), 9);
    EXPECT_EQ(Notebook::Active()->text, "theirs");
    EXPECT_FALSE(host.Save(true));
    EXPECT_FALSE(host.Load());

    std::string leftAt = Fact("last");
    Skip(60);
    // Written to the player's own notebook during the visit and dropped on return, whereas the
    // coins given meanwhile stay.
    Notes().text = "not while away";
    Give("coins", 3);
    ReturnHome();
    EXPECT_EQ(Heard().size(), 2u);
    EXPECT_EQ(Notebook::Active()->text, "mine");
    EXPECT_EQ(Count("coins"), 3);
    EXPECT_EQ(Me().Level(), 1);
    EXPECT_EQ(Fact("last"), leftAt);
}

TEST_F(PlayerSave, TheDateChangesAtFiveInTheMorning) {
    EXPECT_TRUE(StartPlayer().IsDateChanged());  // a new profile, at noon
    EXPECT_NEAR(Player::TimeTillDateChange(), 17 * hour, 1);
    // Noon plus 16.9 hours is 04:54: midnight has passed, five and eleven o'clock have not.
    Restart(16.9 * hour);
    EXPECT_FALSE(Me().IsDateChanged());
    EXPECT_TRUE(Me().IsTimeReachedOffline(0));
    EXPECT_FALSE(Me().IsTimeReachedOffline(11));

    // Now 05:06. The change shows at once, and the save passes it to the sections and settles it.
    Clock::Skip(0.2 * hour);
    EXPECT_TRUE(Me().IsDateChangedNow());
    Me().Save();
    EXPECT_TRUE(Notes().sawDateChange);
    EXPECT_FALSE(Me().IsDateChangedNow());
    EXPECT_TRUE(Me().IsTimeReachedOffline(5));

    Restart(24 * hour);
    EXPECT_TRUE(Me().IsDateChanged());
    EXPECT_FALSE(Me().IsDateChangedNow()) << "the load has told of it";
    Me().Save();
    EXPECT_FALSE(Me().IsDateChanged());
}

TEST_F(PlayerVersions, PacksBetweenTheSavedAndTheRunningVersionApplyOnce) {
    GameVersion running = GameVersion::Parse(CurrentBundle::Version());
    StartPlayer(Format(R"({ "parts": [ { "is": "NotingReactor", "Packs": [ { "UpdateTo": "0.1" },
        { "UpdateTo": "0.2" }, { "UpdateTo": "{0}" }, { "UpdateTo": "999.0" } ] } ] })",
                       ToText(running)));
    VisitFriend({{"ver", "0.1"}});
    ReturnHome();
    EXPECT_THAT(Heard(), IsEmpty());

    // The saved version is excluded and the running one included, so 0.1 and 999.0 are left out.
    LoadWith({{"ver", "0.1"}});
    EXPECT_TRUE(Me().IsVersionChanged());
    EXPECT_THAT(Heard(), ElementsAre("0.2", ToText(running)));
    SaveAndReload();
    EXPECT_FALSE(Me().IsVersionChanged());
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(PlayerVersions, AProfileBelowTheResetVersionGoesIntoTheVault) {
    Data("settings/PlayerSettings.json", R"({ "ResetVersion": "0.5" })");
    StartPlayer().SetLevel(12);
    LoadWith({{"ver", "0.3"}});
    EXPECT_TRUE(Me().IsNewProfile());
    EXPECT_EQ(Me().Level(), 1);

    Me().SetLevel(7);
    LoadWith({{"ver", "0.4"}});
    JsonObject vault = SavedSection("cdt").GetObject("save_vault");
    // The second reset replaces the entry of the first: "0.4" is there, "0.3" is not.
    ASSERT_EQ(vault.Count(), 1u);
    ProfileDictionary kept = PlayerProfile::FromStoredText(vault.Get("0.4", ""));
    EXPECT_EQ(kept["lvl"], "7");
    // A vault kept inside the vault would grow with every reset.
    EXPECT_THAT(kept["cdt"], testing::Not(HasSubstr("save_vault")));
}
