#include <iostream>

#include "app/BareVillage.h"
#include "app/FullTown.h"
#include "app/GameScript.h"
#include "app/LoadChecks.h"
#include "app/NewFarm.h"
#include "app/RestlessPlayer.h"
#include "app/Startup.h"
#include "app/WindowWays.h"
#include "core/CoreServices.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Task.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/system/Preferences.h"
#include "engine/system/Random.h"
#include "engine/system/Screen.h"
#include "engine/web/WebRequest.h"
#include "entities/construction/EntityBuilder.h"
#include "online/profiles/Players.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/Tutorials.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "support/TestLessons.h"
#include "support/TestServer.h"
#include "ui/windows/WindowBase.h"

using testing::IsEmpty;

namespace {

int claims = 0, purchases = 0, visits = 0;
void CountClaim() { ++claims; }
void CountPurchase(EntityBuilder&, bool confirmed) { purchases += confirmed; }
void CountVisit(Player& player) { visits += !Player::IsCurrent(&player); }
std::set<std::string_view> opened;
void NoteOpening(WindowBase& window) { opened.insert(window.DynamicType().name); }

// The game as it is shipped, under a player who does anything at any moment. A seed plays the same touches again.
class RestlessPlay : public BareVillage, public testing::WithParamInterface<int> {
protected:
    static constexpr int MovesInARound = 25;
    static constexpr double Day = 86'400;

    void SetUp() override {
        TestLessons::arePlayed = true;
        Random::Seed(GetParam());
        device.facts.language = dice.OneOf<const char*>({"en", "ru"});
    }

    void Start() {
        StartEngine();
        FrameLoop::OnInput.Add<&WebRequest::AwaitAll>();
        OpenWindow(dice.OneOf<Vector2Int>({{1600, 900}, {900, 1600}, {2000, 900}, {1024, 768}, {768, 1024}}));
        Scenes::Load(Startup::FirstScene);
        Startup::AfterFirstScene();
        AwaitFarm();
        LoadChecks::Begin();
        ComponentJobQueueData::OnGlobalDropClaimed.Add<&CountClaim>();
        EntityBuilder::OnGlobalConfirm.Add<&CountPurchase>();
        Player::OnActiveChanged.Add<&CountVisit>();
        WindowBase::OnOpened.Add<&NoteOpening>();
    }

    void PlayAllRounds(int rounds = 16) {
        for (int round = 1; round <= rounds && !HasFailure(); ++round) {
            SCOPED_TRACE(Format("Seed {0}, round {1}", GetParam(), round));
            PlayRound();
            player.LiftFingers();
            if (!HasFailure()) ExpectNothingStuck();
        }
        if (HasFailure()) return;
        // Or the interface has changed, and he no longer finds his way.
        EXPECT_GT(claims, 0);
        std::cout << Format("He bought {0} things, collected {1} times, visited {2} times, reached level {3}\n",
                            purchases, claims, visits, Player::Current()->Level());
    }

    // Those of the town that he hasn't met by chance.
    void ExpectToReachEveryWindow() {
        // Somebody may stand in the way, or there is no present to open that day.
        for (int day = 0; day < 3; ++day, Clock::Skip(Day))
            for (const auto& way : WindowWays::All()) {
                if (opened.contains(way.window)) continue;
                LeaveEverything();
                Follow(way);
            }
        LeaveEverything();
        std::set<std::string_view> missing;
        for (const auto& window : WindowBase::Existing()) missing.insert(window->DynamicType().name);
        for (std::string_view name : opened) missing.erase(name);
        // These come by themselves, on some days, or belong to lessons, of which the town has none left; and when he
        // has been away for long, nothing is growing any more.
        for (std::string_view name : {"UIVoteInterface", "UISuperOfferInterface", "UITutorialInterface",
                                      "UITraningAnimation", "UIProgressInterface"})
            missing.erase(name);
        EXPECT_THAT(missing, IsEmpty());
    }

    // For whoever has to find out what happened.
    void TearDown() override {
        if (!HasFailure()) return;
        Draw();
        AppWindow::Current()->SavePicture(Format("restless_{0}.png", GetParam()));
    }

    std::optional<TestServer> server;
    bool knowsTheTown = false;

private:
    void PlayRound() {
        if (knowsTheTown) OpenSomethingNew();
        ChangeFortune();
        secondsBetweenInterruptions = dice.OneOf<float>({0.4f, 3, 3});
        for (int move = 0; move < MovesInARound && !HasFailure(); ++move) {
            player.MakeMove();
            EXPECT_THAT(Holdings::Faults(), IsEmpty());
            EXPECT_THAT(TakeErrors(), IsEmpty());
        }
    }

    // What he then does begins in that window.
    void OpenSomethingNew() {
        std::vector<WindowWays::Way> left = WindowWays::All();
        std::erase_if(left, [](auto& way) { return opened.contains(way.window); });
        if (!left.empty()) Follow(dice.OneOf(left));
    }

    static void Follow(const WindowWays::Way& way) {
        try {
            for (TouchScript script = GameScript::Read(way.touches); !script.IsOver(); Frames()) script.Play();
            RunUntil([] { return !Players::IsLoading(); }, 60);  // a neighbour's farm
            Frames(5, 0.1);
        } catch (const std::exception&) {
            // Something is in the way, or gone. The windows that are missing in the end are told of.
        }
    }

    // Mostly he is rich; at times he lacks coins, gems, goods or room, which brings up the dialogs.
    void ChangeFortune() {
        LoadChecks::ForgetFarmLeft();  // it may find him at a friend's
        PlayerItems& items = *PlayerItems::Current();
        for (const auto& storage : items.Storages())
            if (!storage->Unlimited()) storage->SetStorageLevel(dice.Chance(0.75f) ? 20 : 0);
        for (ItemData* kind : ItemDatabase::Instance()) {
            if (kind->id == Item::ExperienceID()) continue;
            double wanted = dice.Chance(0.2f) ? dice.OneOf<double>({0, 1}) : kind->Settings().IsCurrency ? 20'000 : 10;
            items.RemoveItem(kind->id, items.ItemCount(kind->id), nullptr, DisplayType::DoNotShow);
            items.AddItem(kind->id, wanted, nullptr, ProcessMethod::NoCheck, DisplayType::DoNotShow);
        }
        // Nobody leaves the first level without a lesson: the next load would take him for one who played before there
        // were any.
        const auto isLearned = [](Tutorial* lesson) { return Tutorials::PlayCount(lesson) > 0; };
        if (std::ranges::any_of(Tutorial::Existing(), isLearned))
            items.AddItem(Item::ExperienceID(), dice.Between(0, 300.f * Player::Current()->Level()), nullptr,
                          ProcessMethod::NoCheck);
        // The next load would enlarge for free what holds far more than it has room for.
        for (const auto& storage : items.Storages())
            while (!storage->Unlimited() && storage->CurrentAmount() > storage->Size())
                storage->SetStorageLevel(storage->StorageLevel() + 1);
    }

    void RunFrame(float seconds) {
        if (dice.Chance(seconds / secondsBetweenInterruptions)) Interrupt();
        using enum FrameLoop::Drawing;
        FrameLoop::Run(seconds, dice.Chance(0.001f) ? Yes : No);
    }

    void Interrupt() {
        float lot = dice.Between(0, 100);
        if (lot < 45) player.Fidget();
        else if (lot < 60) Input::PressBack();
        else if (lot < 67) Screen::SetSize({Screen::Size().y, Screen::Size().x});
        else if (lot < 94) GoToBackground(dice.OneOf<double>({1, 20, 60, 300, 3600, 100'000, -600}));
        else if (lot < 96) Clock::Skip(dice.OneOf<double>({Day, -Day, 30 * Day}));
        else Restart(dice.OneOf<double>({0, 0, 0, 100, 100'000}), dice.Chance(0.3f));
    }

    static void GoToBackground(double seconds) {
        FrameLoop::Pause(true);
        Clock::Skip(seconds);
        FrameLoop::Pause(false);
    }

    void Restart(double secondsClosed, bool isKilled) {
        LoadChecks::Restart restart(isKilled, secondsClosed);
        player.LiftFingers();
        if (!isKilled) FrameLoop::Quit();
        Scenes::UnloadAll();
        TaskLoop::EndAll();
        Preferences::Reload();
        restart.ReadSaved();
        Clock::Skip(secondsClosed);
        CoreServices::Start();
        Scenes::Load(Startup::FirstScene);
        AwaitFarm();
        restart.Expect();
    }

    // The wall clock stands still meanwhile.
    static void AwaitFarm() {
        auto isThere = [] {
            Clock::Skip(-FrameTime);
            return Player::Current() && Player::Current()->Loaded() && !PlayerEntities::Current()->IsLoading();
        };
        if (!RunUntil(isThere)) throw std::runtime_error("The farm doesn't load");
        Clock::Skip(FrameTime);
    }

    float secondsBetweenInterruptions = 0;
    Dice dice{uint32_t(GetParam())};
    RestlessPlayer player{dice, [this](float seconds) { RunFrame(seconds); }};
};

// The creature in the grotto only eats during the last quest of the winter, which is over at the town's level.
void LeaveTheCreatureHungry() {
    QuestData* last = QuestDatabase::Instance()["hungry_creature"];
    for (QuestList* line : QuestManager::Current()->AllQuests()) {
        if (!line->Contains(last)) continue;
        line->EraseProgress();
        for (QuestData* quest : line->Quests())
            if (quest != last) line->MarkComplete(quest);
        line->Begin();
    }
}

// For a longer hunt: for n in {4..200}; do RESTLESS_SEED=$n build/checked/tests_app; done
std::vector<int> Seeds() {
    if (const char* seed = std::getenv("RESTLESS_SEED")) return {std::stoi(seed)};
    return {1, 2, 3};
}

}

TEST_P(RestlessPlay, NothingBreaksSticksOrIsLost) {
    Start();
    PlayAllRounds();
    // In the full town hardly anything is left to buy.
    if (!HasFailure()) EXPECT_GT(purchases, 0);
}

TEST_P(RestlessPlay, NorOnAYoungerFarm) {
    server.emplace();
    StartEngine();
    NewFarm::BeginAt(2 + GetParam() * 7 % 18);
    Start();
    PlayAllRounds(8);
}

TEST_P(RestlessPlay, NorInTheFullTown) {
    server.emplace();
    StartEngine();
    FullTown::Set();
    Start();
    LeaveTheCreatureHungry();
    knowsTheTown = true;
    PlayAllRounds();
    if (!HasFailure()) ExpectToReachEveryWindow();
}

INSTANTIATE_TEST_SUITE_P(Slow, RestlessPlay, testing::ValuesIn(Seeds()));
