/*
 * Tests the window that shows how long jobs or plain timers still run and sells their early end
 * for gems or a video. Fixture settings fix the prices, so the expected amounts can be worked out
 * by hand. A test creates fields or building sites with timed jobs, shows them, lets time pass or
 * presses a button, then checks jobs, gems and open windows. Settling before a press and checking
 * the remaining time right after opening keep the results independent of how long the window takes
 * to appear.
 */
#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Pool.h"
#include "engine/ui/Button.h"
#include "entities/construction/EntityBuilder.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "support/TestVideos.h"
#include "ui/bars/Slider.h"
#include "ui/windows/GUIManager.h"
#include "windows/progress/UIProgressInterface.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Queues = UIProgressInterface::Queues;

// At namespace scope because the handler is bound as a plain function and has no object to count
// in.
int bankRequests = 0;
void NoteBank() { ++bankRequests; }
// Overwrites the price through the reference, so whoever asked for it goes on with zero.
void MakeFree(double& price) { price = 0; }

// A gem for each ten seconds begun, and a fifth off for many.
class ProgressWindow : public MapObjectTest {
protected:
    ProgressWindow() {
        // The settings must be in place before the map starts below.
        Data("settings/VIP.json", R"({
            "Bonuses": [{ "is": "DecorBonusAbility", "name": "quick", "singleDecorPercent": 15, "maxPercent": 60 }],
            "Settings": [{ "BoosterType": "ReduceConstructionTime", "Bonuses": ["quick"] }] })");
        // Sample prices: 100 seconds cost 10 gems and 45 seconds cost 5, as a begun ten counts in
        // full. The discount grows by 5 percent for each queue, so 4 queues give 20 percent.
        StartOnMap(Alone(R"({ "use": "windows/Progress" })", "", R"({ "use": "ui/FloatingMessage" })") + R"json(,
            { "use": "services/Bubbles" },
            { "gamePricing": { "TimeToGems": [{ "Value": 1, "Expression": "ceil(V / 10)" }],
                               "MassDiscountDefault": "0.05 * NUM" } },
            { "entityGUIManager": { "BehaviourLinks": [{ "Behaviour": "EntityBuilder", "Type": "UIProgressInterface" }] } })json");
        Settle();
        Payment::OnBankWindowRequested.Add<&NoteBank>();
    }

    static UIProgressInterface& Window() { return *GUIManager::GetWindow<UIProgressInterface>(); }
    static ComponentJobQueueData* QueueOf(const EntityBase& entity) { return entity.GetData<ComponentJobQueueData>(); }

    // Of wheat, at a place of its own; idle with 0.
    ComponentJobQueueData* Field(int seconds, float apart = 2) {
        // Moves on from the last place: from -16 the first field stands at -14 and the next at
        // -12. A negative distance steps back.
        ComponentJobQueueData* queue = QueueOf(Create("field", {nextX += apart, 0, 0}));
        if (seconds > 0) queue->AddJob(seconds, ItemId("wheat"), 2);
        return queue;
    }
    static EntityBuilder& Site(std::string_view kind, Vector3 position, int seconds) {
        EntityBuilder& site = *EntityBuilder::CreateStatic(Kind(kind), position, true);
        // Undoes completion before the job is added, so the site counts as still being built.
        site.SetIsComplete(false);
        QueueOf(site)->AddJob(seconds);
        return site;
    }

    // The second in which it opens is the one in which the test looks.
    static void Show(const Queues& queues, bool soonest = true) { GUIController::ShowProgress(queues, soonest); }
    static std::string TimeLeft() { return TextOf("Progress/time/left"); }
    // Settles first, so that the tap meets a button that has stopped moving.
    static void Press(std::string_view path) {
        Settle();
        TapWidget(path);
    }

    float nextX = -16;
};

}

TEST_F(ProgressWindow, FollowsATappedSiteUntilItIsDone) {
    EntityBuilder& site = Site("bakery", {4, 0, 4}, 100);
    WorldTouches::LookAt(site.Position());
    WorldTouches::Tap(site.Position());
    Settle();
    EXPECT_EQ(TextOf("Progress/title/label"), "Bakery");
    EXPECT_FALSE(FindWidget("Progress/all"));

    // Brings the job to 26 seconds left and the next line to about 25.4. That costs 3 gems, and
    // the bar stands at about 74.6 of 100, within the tolerance around 0.75.
    Pass(QueueOf(site)->Timer() - 26);
    RunFor(0.6);
    EXPECT_EQ(TimeLeft(), Language::SecToTime(QueueOf(site)->Timer()));
    EXPECT_EQ(TextOf("one/amount"), "3");
    EXPECT_NEAR(WidgetAt<Slider>("Progress/bar").Value(), 0.75, 0.03);
    // The lambda keeps the text from the moment it was made and waits for the next one. The frames
    // measured for allocations therefore begin just after a change of the shown second.
    RunUntil([shown = TimeLeft()] { return TimeLeft() != shown; });
    Frames(3);
    EXPECT_EQ(AllocationsIn([] { Frames(40); }), 0u);

    // More than what is left, so the job ends by itself. The window closes, forgets the site and
    // refuses to open for it again.
    Pass(30);
    EXPECT_THAT(OpenWindows(), IsEmpty());
    EXPECT_THAT(Window().GetTargets(), IsEmpty());
    WorldTouches::LookAt(site.Position());
    EXPECT_FALSE(Window().Open(&site));
}

TEST_F(ProgressWindow, ShowsTheSoonestOrTheFirstOfSeveral) {
    // The null entry is skipped altogether: counting it would make 5 queues and 25 percent instead
    // of 20. The idle field raises the discount but not the count of 3.
    const Queues fields{nullptr, Field(0), Field(0), Field(0), Field(0)};
    for (auto [index, seconds] : {std::pair(2, 50), {3, 25}, {4, 25}})
        fields[index]->AddJob(seconds, ItemId("wheat"), 2);
    Show(fields);
    EXPECT_EQ(TextOf("Progress/title/label"), "Wheat");
    EXPECT_EQ(TimeLeft(), Language::SecToTime(25));
    EXPECT_EQ(TextOf("all/count"), "x3");
    EXPECT_EQ(TextOf("all/amount"), "8");
    EXPECT_EQ(TextOf("all/discount/label"), "-20%") << "the idle one counts, too";

    // Without the wish for the soonest, the first queue that has a job wins: the one with 50
    // seconds, as the one before it is idle.
    Show(fields, false);
    EXPECT_EQ(TimeLeft(), Language::SecToTime(50));
    // Ends both jobs of 25 seconds. One job remains, so the window stays but its part for several
    // goes.
    Pass(26);
    Pass(1);
    EXPECT_TRUE(Window().IsOpened());
    EXPECT_FALSE(FindWidget("Progress/all"));
}

TEST_F(ProgressWindow, ASpeedUpGoesOnToTheNextSite) {
    EntityBuilder &first = Site("bakery", {4, 0, 4}, 100), &second = Site("dairy", {-4, 0, 4}, 200);
    Give("gems", 25);
    GUIController::ShowProgress(&first);
    // 100 seconds cost 10 of the 25 gems. The window then turns to the second site, whose 200
    // seconds cost 20, more than the 15 left, so the next press leads to the bank.
    Press("Progress/one");
    EXPECT_TRUE(first.IsComplete());
    EXPECT_EQ(Count("gems"), 15);
    EXPECT_THAT(Window().GetTargets(), ElementsAre(Ref<EntityBase>(&second)));

    RunFor(0.5);
    Press("Progress/one");
    EXPECT_FALSE(second.IsComplete());
    EXPECT_EQ(Count("gems"), 15);
    EXPECT_EQ(bankRequests, 1);
    EXPECT_THAT(OpenWindows(), IsEmpty());

    GUIController::ShowProgress(&second);
    // With a price of zero the label shows a word without the gem icon, and the press completes
    // the site while the 15 gems stay.
    GamePricing::TimePriceCalculate.AddOnce<&MakeFree>();
    EXPECT_EQ(TextOf("one/amount"), "Free");
    EXPECT_FALSE(FindWidget("one/icon"));
    RunFor(0.5);
    Press("Progress/one");
    EXPECT_TRUE(second.IsComplete());
    EXPECT_EQ(Count("gems"), 15);
    EXPECT_THAT(OpenWindows(), IsEmpty());
}

TEST_F(ProgressWindow, AMassSpeedUpEndsAllThatAreLeftOrNone) {
    const Queues fields{Field(300), Field(100), Field(200, 30), Field(0, -4)};
    // One too few. Without the destroyed field, 10 + 20 gems less 15 percent for three queues make
    // 25.5, charged as 25. Had the destroyed one still counted, 20 percent off would make it 24
    // and the payment would pass.
    Give("gems", 24);
    Show(fields);
    fields[0]->Entity()->Destroy();
    Press("all/pay");
    EXPECT_EQ(bankRequests, 1);
    // Neither job may end when the sum for both can't be paid.
    EXPECT_TRUE(fields[1]->GotJob() && fields[2]->GotJob());

    Give("gems", 1);
    Show(fields);
    Press("all/pay");
    EXPECT_EQ(Count("gems"), 0);
    EXPECT_TRUE(fields[1]->GotDrop() && fields[2]->GotDrop());
    EXPECT_FALSE(fields[3]->GotDrop());
    RunFor(0.3);
    const auto* sparks = Pool::Get("particles").GetObject().GetComponentBelow<ParticleSystem>();
    ASSERT_TRUE(sparks);
    EXPECT_EQ(sparks->GetObject().LocalScale(), Vector3(10));
}

TEST_F(ProgressWindow, ASkippedVideoEndsNothing) {
    const auto videos = Make<TestVideos>(1);
    videos->Load();
    const Queues fields{Field(100), Field(100)};
    Show(fields);
    Press("all/video");
    // Reports that the video was not watched to its end: the window closes with a message and the
    // jobs run on.
    videos->End(false);
    EXPECT_THAT(OpenWindows(), IsEmpty());
    EXPECT_EQ(TextOf("FloatingMessage/label"), Language::Get("ads_skipped"));
    EXPECT_TRUE(fields[0]->GotJob());
}

TEST_F(ProgressWindow, AVideoEndsSevenJobsAtMostAndOnlyThoseThatItWasWatchedFor) {
    const auto videos = Make<TestVideos>(1);
    videos->Load();
    // Two more than one video covers, so the last two must keep their jobs.
    Queues fields;
    while (fields.size() < 9) fields.push_back(Field(500));
    Show(fields);
    EXPECT_EQ(TextOf("all/count"), "x7");
    EXPECT_EQ(TextOf("all/amount"), "Free");
    EXPECT_FALSE(FindWidget("all/pay") || FindWidget("all/discount"));
    Press("all/video");

    // Field 1 gets a new job while the video runs. The reward belongs to the job that was there at
    // the press, so the new one must go on.
    fields[1]->DoCurrentJob();
    fields[1]->ClearDrop();
    fields[1]->AddJob(500, ItemId("wheat"), 2);
    fields[2]->Entity()->Destroy();
    // The window now shows another field, which must neither receive the reward nor be closed by
    // it.
    Show({fields[8]});
    videos->End(true);
    // Field 2 is left out because it was destroyed. Of those checked, 0, 3 and 6 are finished; 1
    // has its new job, and 7 and 8 lay beyond the limit of seven.
    for (size_t i : {0, 1, 3, 6, 7, 8}) EXPECT_EQ(fields[i]->GotJob(), i == 1 || i >= 7) << i;
    EXPECT_TRUE(Window().IsOpened());
}

TEST_F(ProgressWindow, RunsATimerThatIsNoJob) {
    int spedUp = 0;
    // An end that has already passed is refused.
    EXPECT_FALSE(Window().Open(Clocks::Time() - 1, 60, "Late"));
    // 45 of 60 seconds remain, so the bar stands at 15 / 60 = 0.25. While this timer is shown,
    // another one is refused.
    GUIController::ShowProgress(nullptr, Clocks::Time() + 45, 60, "Fair", Callback<>([&] { ++spedUp; }));
    EXPECT_EQ(TextOf("one/amount"), "5");
    EXPECT_EQ(WidgetAt<Slider>("Progress/bar").Value(), 0.25f);
    EXPECT_FALSE(Window().Open(Clocks::Time() + 5, 60, "Another"));
    Press("Progress/one");
    EXPECT_EQ(spedUp, 1);

    // Without an action there is nothing to sell and the button is missing; an empty title hides
    // the title, too.
    EXPECT_TRUE(Window().Open(Clocks::Time() + 2, 60, ""));
    EXPECT_FALSE(FindWidget("Progress/one") || FindWidget("Progress/title"));
    EXPECT_TRUE(RunUntil([] { return !Window().IsOpened(); }, 3.5));

    // A queue that takes its place inherits neither its end nor its action.
    Window().Open(Clocks::Time() + 2, 60, "Fair", Callback<>([&] { ++spedUp; }), [] { return 1234.0; });
    Show({Field(100)});
    RunFor(3.5);
    EXPECT_EQ(TextOf("one/amount"), "10");
    Press("Progress/one");
    EXPECT_EQ(spedUp, 1);
}

TEST_F(ProgressWindow, WhatIsFreeIsSoInEveryLanguage) {
    // Added once before the loop, it serves both languages.
    GamePricing::TimePriceCalculate.AddOnce<&MakeFree>();
    for (auto [language, word] : {std::pair(LanguageCode::EN, "Free"), {LanguageCode::RU, "Бесплатно"}}) {
        Language::SwitchLanguage(language);
        Show({Field(100)});
        EXPECT_EQ(TextOf("one/amount"), word);
        Window().Close();
        Settle();
    }
}

TEST_F(ProgressWindow, ARefusedOpeningLeavesNothingBehind) {
    // Kept for comparison: the settings passed with a refused opening must not stick to the
    // window.
    const WindowSettings own = Window().Settings();
    GUIController::ShowProgress({Field(0)}, WindowSettings::Secondary);
    EXPECT_THAT(OpenWindows(), IsEmpty());
    EXPECT_EQ(Window().Settings(), own);
    EXPECT_THAT(Window().GetTargets(), IsEmpty());
}

TEST_F(ProgressWindow, ClosesForTheMapAndWhenItsEntityGoes) {
    const Queues fields{Field(100)};
    // The reload comes last because the fields shared by the rounds do not outlast it.
    const std::function<void()> causes[] = {
        [] {
            WorldTouches::Tap({3, 0, 3});
        },
        [] {
            WorldTouches::Drag({3, 0, 3}, {0, 0, 3});
        },
        [] { SaveAndReload(); },
    };
    for (const auto& cause : causes) {
        // Resets the view in each round, since the drag moves the camera.
        WorldTouches::LookAt({0, 0, 0});
        Show(fields);
        Settle();
        ASSERT_TRUE(Window().IsOpened());
        cause();
        EXPECT_THAT(OpenWindows(), IsEmpty());
    }
}

TEST_F(ProgressWindow, NamesABoosterOnlyForWhatItShortens) {
    // One level gives the 15 percent shown for the building site. A field's job is no
    // construction, so the box for boosters is missing there.
    VIP::BoosterAddLevel(BoosterType::ReduceConstructionTime);
    GUIController::ShowProgress(&Site("bakery", {4, 0, 4}, 100));
    Frames(2);
    EXPECT_EQ(TextOf("quickBuilding/value"), "-15%");
    Show({Field(100)});
    Frames(2);
    EXPECT_FALSE(FindWidget("Progress/box"));
}
