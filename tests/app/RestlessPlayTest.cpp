#include <iostream>

#include "app/FullTown.h"
#include "app/GameScript.h"
#include "app/Holdings.h"
#include "app/RestlessPlayer.h"
#include "app/StartingLevel.h"
#include "app/Startup.h"
#include "app/WindowWays.h"
#include "camera/GameCamera.h"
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
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Frame.h"
#include "entities/characters/EntityNPC.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/friends/FriendReward.h"
#include "game_steps/guided/Guidance.h"
#include "online/profiles/Players.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialStage.h"
#include "quests/steps/Tutorials.h"
#include "services/ads/StandInAds.h"
#include "services/bank/VirtualGood.h"
#include "services/offerwall/Offerwall.h"
#include "state/entities/IEntityHidden.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "state/profile/PlayerLoaderLocal.h"
#include "state/profile/PlayerProfile.h"
#include "support/GameTest.h"
#include "support/PointedAt.h"
#include "support/TestInterface.h"
#include "support/TestLessons.h"
#include "support/TestServer.h"
#include "support/WorldTouches.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "windows/offers/UISuperOfferInterface.h"
#include "windows/settings/UIVoteInterface.h"
#include "world/map/Map.h"

using testing::ContainerEq, testing::IsEmpty;

namespace {

int claims = 0, purchases = 0, visits = 0;
std::map<std::string_view, int> openings;
void CountOpening(WindowBase& window) { ++openings[window.DynamicType().name]; }
// An offer opens at any time, also in the middle of a check.
bool isChecking = false;
bool MayOpen(WindowBase& window) { return !isChecking || !dynamic_cast<UISuperOfferInterface*>(&window); }
void CountClaim() { ++claims; }
void CountPurchase(EntityBuilder&, bool confirmed) { purchases += confirmed; }

void ExpectToHave(const ProfileDictionary& profile) {
    EXPECT_THAT(Holdings::Told(Holdings::Profile()), ContainerEq(Holdings::Told(profile)));
}

// What the last save tells may go on by itself at the next load.
bool goesOn = false;
void OnSaved(Player& player) {
    if (Player::IsCurrent(&player))
        goesOn = Holdings::IsATentOpening() || Holdings::IsLandCleared() || Holdings::IsARewardDue() ||
                 Holdings::IsAQuestDue();
}

// The own farm, as it was left for a friend's.
ProfileDictionary leftAtHome;
void OnFarmChanged(Player& player) {
    if (Player::IsCurrent(&player)) return;
    ++visits;
    if (leftAtHome.empty()) leftAtHome = Player::GetLastLoadedProfile();
}
// What he was given meanwhile isn't told by it.
void OnPresent(const ItemList&, const std::string&, SceneObject*) { leftAtHome.clear(); }
void OnPurchase(VirtualGood&) { leftAtHome.clear(); }
void OnEarned(const std::string&, int) { leftAtHome.clear(); }
void OnFarmLoaded(Player& player, bool) {
    if (Player::IsCurrent(&player) && !leftAtHome.empty()) ExpectToHave(std::exchange(leftAtHome, {}));
}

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

// The game as it is shipped, under a player who does anything at any moment.
class RestlessPlay : public GameTest, public testing::WithParamInterface<int> {
protected:
    static constexpr int MovesInARound = 25;
    static constexpr double Day = 86'400;

    void PlayAllRounds(int rounds = 16) {
        for (int round = 1; round <= rounds; ++round) {
            SCOPED_TRACE(Format("Seed {0}, round {1}", GetParam(), round));
            PlayRound();
            isChecking = true;
            if (!HasFailure()) ExpectNothingStuck();
            isChecking = false;
            if (HasFailure()) return;
        }
        // Or the interface has changed, and he no longer finds his way.
        EXPECT_GT(claims, 0);
        std::cout << Format("He bought {0} things, collected {1} times, visited {2} times, reached level {3}\n",
                            purchases, claims, visits, Player::Current()->Level());
    }

    // For the town, whose ways he knows. What he then does begins in that window.
    void OpenSomethingNew() {
        std::vector<WindowWays::Way> left = WindowWays::All();
        std::erase_if(left, [](auto& way) { return openings.contains(way.window); });
        if (!left.empty()) Follow(dice.OneOf(left));
    }

    // Those that he hasn't met by chance.
    void ExpectToReachEveryWindow() {
        for (const auto& way : WindowWays::All()) {
            if (openings.contains(way.window)) continue;
            LeaveEverything();
            Follow(way);
        }
        LeaveEverything();
        std::set<std::string_view> missing;
        for (const auto& window : WindowBase::Existing()) missing.insert(window->DynamicType().name);
        for (const auto& [name, count] : openings) missing.erase(name);
        // This one comes by itself, on some days. The others belong to lessons, of which the town has none left.
        missing.erase("UIVoteInterface");
        missing.erase("UITutorialInterface");
        missing.erase("UITraningAnimation");
        // Chance decides whether there is a present to open, and whether somebody stands in the way.
        EXPECT_LE(missing.size(), 3u) << testing::PrintToString(missing);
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

    void SetUp() override {
        TestLessons::arePlayed = true;
        Random::Seed(GetParam());
        device.facts.language = dice.OneOf<const char*>({"en", "ru"});
    }

    void Start() {
        StartEngine();
        OpenWindow(dice.OneOf<Vector2Int>({{1600, 900}, {900, 1600}, {2000, 900}, {1024, 768}, {768, 1024}}));
        Scenes::Load(Startup::FirstScene);
        Startup::AfterFirstScene();
        AwaitFarm();
        ComponentJobQueueData::OnGlobalDropClaimed.Add<&CountClaim>();
        Player::OnActiveChanged.Add<&OnFarmChanged>();
        Player::OnLoadFinished.Add<&OnFarmLoaded>();
        Player::OnSaved.Add<&OnSaved>();
        FriendReward::OnGiftTaken.Add<&OnPresent>();
        VirtualGood::OnGlobalPurchased.Add<&OnPurchase>();
        Offerwall::OnEarned.Add<&OnEarned>();
        WindowBase::OnOpened.Add<&CountOpening>();
        WindowBase::CanOpenGlobal.Add<&MayOpen>();
        EntityBuilder::OnGlobalConfirm.Add<&CountPurchase>();
    }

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

    // Without a restart he gets back to the bare village, and that answers him.
    void ExpectNothingStuck() {
        player.LiftFingers();
        LeaveEverything();
        ASSERT_THAT(TestInterface::OpenWindows(), IsEmpty()) << (FindWidget("Guide/line") ? TextOf("Guide/line") : "");
        ASSERT_FALSE(Map::IsDragging());
        // A long flight of the camera takes its time.
        EXPECT_TRUE(RunUntil([] { return GameCamera::GetRestrictions() == GameCamera::Restrictions::None; }, 20));
        EXPECT_FALSE(GUIManager::IsAnyUIHidden());
        EXPECT_FALSE(PlayerEntities::Current()->GetEntity<EntityBuilder>(&EntityBase::IsTemporary))
            << "An unpaid site stays";
        for (EntityBase* entity : PlayerEntities::Current()->GetEntities()) {
            const auto* hideable = dynamic_cast<IEntityHidden*>(entity);
            const bool mayBeUnseen = dynamic_cast<EntityNPC*>(entity) || (hideable && hideable->IsForcedHidden());
            EXPECT_TRUE(entity->ViewObject() || mayBeUnseen) << entity->Name() << " can't be seen";
        }
        EXPECT_FALSE(Holdings::IsAQuestDue()) << "It only begins with the next load";
        for (const auto& window : WindowBase::Existing())
            EXPECT_FALSE(window->GetObject().IsActiveInScene()) << window->DynamicType().name << " is still seen";
        EXPECT_TRUE(Player::Current()->Save());
        EXPECT_TRUE(RunUntil([] { return NumberAt("money/coins") == PlayerItems::Current()->Coins().Count(); }));
        EXPECT_TRUE(RunUntil([] { return NumberAt("money/gems") == PlayerItems::Current()->Gems().Count(); }));
        LeaveEverything();  // a lesson may have begun meanwhile
        ExpectTouchesToWork();
    }

    static void ExpectTouchesToWork() {
        Vector2 middle = Vector2(Screen::Size()) * 0.5f;
        GameCamera::Instance()->ShowInstant({});
        Frames();
        Vector3 before = GameCamera::Instance()->ScrollOffset();
        Drag(middle, middle + Vector2(150, 0), 0.1);
        EXPECT_FALSE(SamePosition(GameCamera::Instance()->ScrollOffset(), before)) << "The map doesn't scroll";
        TapWidget("bottom/shop");
        EXPECT_THAT(TestInterface::OpenWindows(), testing::Contains("ShopWindow"));
        TestInterface::PressBack();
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
        const bool isSaved = !isKilled && Player::GetSaveBlockerList().empty();
        auto goods = Holdings::Goods(), buildings = Holdings::Buildings(), work = Holdings::Work();
        bool workGoesOn = secondsClosed > 0 || Holdings::IsAJobDue();

        player.LiftFingers();
        if (!isKilled) FrameLoop::Quit();
        const bool gains = goesOn;
        Scenes::UnloadAll();
        TaskLoop::EndAll();
        Preferences::Reload();
        leftAtHome.clear();
        const std::string saved = Preferences::GetText(PlayerLoaderLocal::Slots[0]);
        const ProfileDictionary stored = saved.empty() ? ProfileDictionary() : PlayerProfile::FromStoredText(saved);
        Clock::Skip(secondsClosed);
        CoreServices::Start();
        Scenes::Load(Startup::FirstScene);
        AwaitFarm();

        // A new day counts as a deed, which may end a quest. Who is killed at once has no farm yet.
        if (saved.empty() || gains || Player::Current()->IsDateChanged()) return;
        if (secondsClosed == 0) ExpectToHave(stored);
        if (!isSaved) return;
        EXPECT_THAT(Holdings::Goods(), ContainerEq(goods));
        EXPECT_THAT(Holdings::Buildings(), ContainerEq(buildings));
        if (workGoesOn) return;
        EXPECT_THAT(Holdings::Work(), ContainerEq(work));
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

    static bool HasLearned() {
        return std::ranges::any_of(Tutorial::Existing(),
                                   [](Tutorial* lesson) { return Tutorials::PlayCount(lesson) > 0; });
    }

    // Mostly he is rich; at times he lacks coins, gems, goods or room, which brings up the dialogs.
    void ChangeFortune() {
        leftAtHome.clear();  // it may find him at a friend's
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
        if (HasLearned())
            items.AddItem(Item::ExperienceID(), dice.Between(0, 300.f * Player::Current()->Level()), nullptr,
                          ProcessMethod::NoCheck);
        // The next load would enlarge for free what holds far more than it has room for.
        for (const auto& storage : items.Storages())
            while (!storage->Unlimited() && storage->CurrentAmount() > storage->Size())
                storage->SetStorageLevel(storage->StorageLevel() + 1);
    }

    // Windows may be waiting for their turn, one for each level gained.
    static void LeaveEverything() {
        // A lesson begins a while after the last window, and in its scenes there is nothing to do but watch.
        for (int tries = 0, calm = 0; tries < 1000; ++tries) {
            if (FollowLesson()) {
                calm = 0;
                Frames(5, 0.1);
                continue;
            }
            if (auto* ads = dynamic_cast<StandInAds*>(AdMediation::Current.Get())) ads->Close();
            const bool inLesson = !Player::GetSaveBlockerList().empty() ||
                                  GameCamera::GetRestrictions() != GameCamera::Restrictions::None;
            SceneObject* sheet = FindWidget("TestStore/cancel");
            if (!sheet) sheet = FindWidget("TestOffers/close");
            if (!sheet) sheet = FindWidget("TestNetwork/cancel");
            if (!sheet) sheet = FindWidget("RoadEdit/cancel");  // the back key doesn't end it
            const bool isVisiting = Players::ActiveOrLoading() != Player::Current() || Players::IsLoading();
            const bool isCalm =
                !isVisiting && WindowBase::Opened().empty() && !Map::IsDragging() && !inLesson && !sheet;
            calm = isCalm && !IsLessonNear() ? calm + 1 : 0;
            if (calm == 8) return;
            if (sheet) TapWidget(*sheet);
            else if (GUIManager::AnyWindowsOpened() || isVisiting) TestInterface::PressBack();
            else if (auto cancel = Sights::BubblesWith(Icons::cancel); !cancel.empty()) Tap(cancel.front());
            else if (!isCalm) TestInterface::TapBackground();
            // The question for a rating waits for such a calm.
            if (tries < 100 && Delay::IsQueued(GUIManager::GetWindow<UIVoteInterface>())) calm = 0;
            Frames(5, 0.1);
        }
    }

    // One that waits for no condition any more leaves him some time, and then begins.
    static bool IsLessonNear() {
        return std::ranges::any_of(Tutorials::ActiveTutorials(), [](Tutorial* lesson) {
            return lesson && lesson->CurrentStage() && !dynamic_cast<TutorialCondition*>(lesson->CurrentStage());
        });
    }

    // It lets nothing be touched but what it points at, and has given all that this takes, which he may have lost
    // since.
    static bool FollowLesson() {
        const bool isLed = GameCamera::GetRestrictions() != GameCamera::Restrictions::None;
        if (!isLed || Guidance::IsOtherWindowOpen() || FindWidget("TestStore/cancel")) return false;
        // A line is read before anything is done, whatever it points at meanwhile.
        if (const Button* next = UITutorialInterface::NextButton(); next && next->GetObject().IsActiveInScene())
            return TapWidget(next->GetObject()), true;
        for (Tutorial* lesson : Tutorials::ActiveTutorials()) {
            const FloatingElement* pointer = lesson ? FloatingGUI::Get(lesson) : nullptr;
            if (!pointer || !pointer->GetObject().IsActiveInScene()) continue;
            for (ItemData* kind : ItemDatabase::Instance()) {
                const double enough = kind->Settings().IsCurrency ? 5000 : 5;
                if (kind->id != Item::ExperienceID() && PlayerItems::Current()->ItemCount(kind->id) < enough)
                    StartingLevel::Give(kind->id, enough, DisplayType::DoNotShow);
            }
            return PointedAt::Obey(*pointer), true;
        }
        return false;
    }
    static double NumberAt(std::string_view path) {
        std::string digits = TextOf(path);
        std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
        return std::stod(digits);
    }

    float secondsBetweenInterruptions = 0;
    Dice dice{uint32_t(GetParam())};
    RestlessPlayer player{dice, [this](float seconds) { RunFrame(seconds); }};
};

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
    if (!std::getenv("RESTLESS_SEED")) GTEST_SKIP() << "For hunts: what a younger farm goes on with at a load varies";
    server.emplace();
    StartEngine();
    StartingLevel::Set(2 + GetParam() * 7 % 18);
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
