/*
 * Checks a roulette wheel from its prize list up to its window. The controller fills
 * CurrentPrizes, marks one of them as CurrentReward and later pays it, multiplied, against the
 * price of a spin; both fields live in the wheel entity and come back with a save. Some tests call
 * that chain directly, while others open the window, spin the drawn wheel and compare the sector
 * under the pointer with the stored reward. Tables and the wheel's kind are written before Start,
 * and the window needs a wheel to open.
 */
#include "engine/physics/HingedBody.h"
#include "engine/system/Random.h"
#include "engine/ui/Text.h"
#include "side_features/roulette/CasinoController.h"
#include "side_features/roulette/EntityCasino.h"
#include "side_features/roulette/PriceItemView.h"
#include "side_features/roulette/RouletteBarbViewController.h"
#include "side_features/roulette/UIRoulette.h"
#include "side_features/roulette/UIRouletteSector.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "ui/fonts/FontColorSettings.h"
#include "ui/windows/GUIManager.h"

namespace {

using testing::UnorderedElementsAre;

constexpr int Sectors = 8;

// A player with a wheel whose orders ask for four kinds, and the game's own window.
class Roulette : public EntityTest {
protected:
    Roulette() {
        for (std::string_view kind : {"fig", "nut", "pip", "plum"}) ItemKind(kind);
        ItemKind("token", "unique", R"("BasicPrice": 100)");
        std::string groups;
        // Least and Most get the same number, so the range leaves no choice: 10 for fig, 11 for
        // nut, 12 for pip and 13 for plum.
        int count = 10;
        for (std::string_view kind : {"fig", "nut", "pip", "plum"})
            groups += Format(R"({ "Items": [{ "Item": "{0}" }], "Arguments": [{ "Key": "Least", "Value": {1} },
                                  { "Key": "Most", "Value": {1} }] },)",
                             kind, count++);
        Prizes(Format(R"("CheckItemLevels": false, "SourceList": [{0}])", groups));
        Casino(R"("item": "token", "count": 1)");
    }
    // By the formulas of the game's own prizes.
    static void Prizes(std::string_view requestList) {
        Data("tables/orders/roulette/prizes.json", Format(R"({ "id": 30001, "RequestList": { {0} } })", requestList));
    }
    // Writes the wheel's kind anew, so a test can call it before Start to replace the price set in
    // the constructor.
    void Casino(std::string_view price) {
        EntityKind("wheel", Format(R"({ "behaviour": { "is": "EntityCasino", "price": { {0} },
                                       "rewardGenerator": "prizes" } })",
                                   price));
    }

    EntityCasino& Start() {
        StartPlayer(R"({ "use": "services/Pricing" }, )" + TestInterface::With(R"({ "use": "windows/Roulette" })"));
        TestInterface::Settle();
        return Create<EntityCasino>("wheel");
    }
    static EntityCasino& Wheel() { return Find<EntityCasino>("wheel"); }
    static UIRoulette& Window() { return *GUIManager::GetWindow<UIRoulette>(); }
    static RouletteBarbViewController& Barb() { return WidgetAt<RouletteBarbViewController>("Roulette/wheel"); }

    static void Open() {
        ASSERT_TRUE(Window().Open());
        TestInterface::Settle();
    }
    static bool IsAtRest() { return Window().State() != UIRoulette::RouletteState::Rolling; }

    // As a player sees it: the label that is nearest to the pointer's tip.
    static int SectorDrawnUnderPointer() {
        // Works from the laid out positions alone, so it can contradict the angle arithmetic it is
        // compared with. Of two labels equally near, the lower number wins.
        const Vector2 tip = CenterOf("Roulette/pointer");
        int nearest = -1;
        float least = FLT_MAX;
        for (int i = 0; i < Sectors; ++i) {
            const float distance = glm::distance(tip, CenterOf(Format("Roulette/sector{0}/label", i)));
            if (distance < least) least = distance, nearest = i;
        }
        return nearest;
    }
};

}

TEST_F(Roulette, PrizesComeFromOneOrderAfterAnotherAndFromTheLastSectorOn) {
    EntityCasino& wheel = Start();
    CasinoController::GenerateRewards(wheel, 0);
    EXPECT_TRUE(wheel.CurrentPrizes.empty());
    // Six prizes from orders of four: the last four are one complete order, hence all four kinds,
    // and the first two come from a second order, hence two different kinds.
    CasinoController::GenerateRewards(wheel, 6);
    std::vector<std::string> names;
    for (const Item& prize : wheel.CurrentPrizes) names.push_back(prize.Name());
    EXPECT_THAT(std::vector(names.begin() + 2, names.end()), UnorderedElementsAre("fig", "nut", "pip", "plum"));
    EXPECT_NE(names[0], names[1]);
    // A number outside the list is brought to its nearest end: -3 gives 0 and 99 gives 5, the last
    // of six.
    for (auto [number, sector] : {std::pair(-3, 0), {2, 2}, {99, 5}}) {
        CasinoController::SetReward(wheel, number);
        EXPECT_TRUE(wheel.CurrentReward.IsSameStack(wheel.CurrentPrizes[size_t(sector)]));
    }
}

TEST_F(Roulette, WithoutAnythingToAskForThereAreCoins) {
    Prizes("");
    EntityCasino& wheel = Start();
    CasinoController::GenerateRewards(wheel, 1);
    EXPECT_TRUE(TookOneError("Empty tasks generated for prizes"));
    EXPECT_EQ(wheel.CurrentPrizes.at(0).Id(), Item::CoinID());
    EXPECT_EQ(wheel.CurrentPrizes.at(0).Count(), 100);
}

TEST_F(Roulette, APrizeIsPaidOnceWithItsChipAlsoWhenItBringsALevel) {
    EntityCasino& wheel = Start();
    Give("token", 3);
    CasinoController::GenerateRewards(wheel, 1);
    wheel.CurrentPrizes = {Stack("fig", 30)};
    CasinoController::SetReward(wheel, 0);
    // Raises a level up from inside the payment, whenever the items change. A level up can itself
    // cause a waiting prize to be paid, as the test of the open window shows, so the counts below
    // would reveal a second payment.
    PlayerItems::ItemsUpdatedEventGlobal.Add<[](Player& player, int, double) { Player::OnLevelUp(player); }>();
    EXPECT_TRUE(CasinoController::TakeReward(wheel, 2));
    EXPECT_EQ(Count("fig"), 60);
    EXPECT_EQ(Count("token"), 2);
    EXPECT_EQ(wheel.CurrentPrizes.at(0).Count(), 30) << "the wheel's own";
    EXPECT_FALSE(CasinoController::TakeReward(wheel, 2));

    // An item of no known kind cannot be paid: the call fails, the reward stays and no token is
    // taken.
    const Item unknown(999'999, 5);
    wheel.CurrentReward = unknown;
    EXPECT_FALSE(CasinoController::TakeReward(wheel, 2));
    EXPECT_TRUE(wheel.CurrentReward.IsSameStack(unknown));
    EXPECT_EQ(Count("token"), 2);
    TakeErrors();
}

TEST_F(Roulette, ANewDayBringsNewPrizesButTheOneThatWasWonWaits) {
    Start();
    CasinoController::GenerateRewards(Wheel(), Sectors);
    CasinoController::SetReward(Wheel(), 3);
    const Item won = Wheel().CurrentReward.Clone();
    Me().Save();  // until its first save, a day is new
    // A minute keeps the prizes, while a day, 24 * 3600 seconds, drops them; the reward outlasts
    // both.
    Restart(60);
    EXPECT_EQ(Wheel().CurrentPrizes.size(), size_t(Sectors));
    Restart(24 * 3600);
    EXPECT_TRUE(Wheel().CurrentPrizes.empty());
    CasinoController::GenerateRewards(Wheel(), Sectors);
    Me().Save();
    EXPECT_EQ(Wheel().CurrentPrizes.size(), size_t(Sectors));
    Skip(24 * 3600);
    Me().Save();
    EXPECT_TRUE(Wheel().CurrentPrizes.empty()) << "also in a game that runs on";
    EXPECT_EQ(Wheel().CurrentReward, won);
    EXPECT_EQ(Wheel().CurrentReward.Count(), won.Count());

    // It is the one that is shown, on the wheel too, and it is paid once.
    Wheel().CurrentReward = Stack("fig", 7);
    TestInterface::Settle();
    Open();
    EXPECT_EQ(Window().State(), UIRoulette::RouletteState::GetPrize);
    EXPECT_EQ(TextOf(Format("Roulette/sector{0}/count", SectorDrawnUnderPointer())), "7");
    RunFor(2);
    EXPECT_EQ(TextOf("Roulette/prizeCount"), "x14");
    TapWidget("Roulette/close");
    RunFor(1);
    EXPECT_EQ(Count("fig"), 14);
    Restart(60);
    EXPECT_FALSE(Wheel().CurrentReward);
}

TEST_F(Roulette, WhatCannotBeReadIsDrawnAnew) {
    Start();
    const int id = Wheel().ID();
    struct Case {
        std::string_view saved;
        size_t prizes;
        bool isPending;
    };
    const std::string fig = Format(R"({ "n": {0}, "c": 5 })", ItemId("fig"));
    // Key l holds the prizes and r the waiting reward. One unreadable entry voids the whole list:
    // in the last case a good fig stands beside an unknown kind, and 0 prizes are left, not 1.
    for (const auto& [saved, prizes, isPending] : std::initializer_list<Case>{
             {R"("l": "x", "r": 4)", 0, false},
             {R"("l": [3, {}], "r": { "n": 999999, "c": 5 })", 0, false},
             {R"("l": [FIG, FIG], "r": FIG)", 2, true},
             {R"("l": [FIG, { "n": 999999, "c": 1 }], "r": { "n": 999999, "c": "many" })", 0, false},
         }) {
        std::string text(saved);
        // The loop ends because the text put in contains no FIG of its own.
        for (size_t at; (at = text.find("FIG")) != std::string::npos;) text.replace(at, 3, fig);
        LoadEntities(Format(R"({ "e": [{ "eId": {0}, "sId": {1}, {2} }] })", id, Kind("wheel").id, text));
        TakeErrors();
        EXPECT_EQ(Wheel().CurrentPrizes.size(), prizes) << saved;
        EXPECT_EQ(bool(Wheel().CurrentReward), isPending) << saved;
    }
}

TEST_F(Roulette, ThePointersAngleNamesTheSector) {
    // A sector owns its upper edge but not its lower: 45 is still sector 0 and 46 is 1. Zero
    // therefore falls to sector 7, as 360 does. Angles beyond a turn are wrapped: -10 counts as
    // 350, sector 7, and 370 as 10, sector 0.
    for (auto [degrees, sector] :
         {std::pair(10.f, 0), {45.f, 0}, {46.f, 1}, {359.f, 7}, {360.f, 7}, {0.f, 7}, {-10.f, 7}, {370.f, 0}})
        EXPECT_EQ(RouletteBarbViewController::SectorAt(degrees, 45), sector) << degrees;
}

TEST_F(Roulette, EverySpinEndsWithThePrizeThatIsDrawnUnderThePointer) {
    Start();
    Give("token", 300);
    Open();
    RouletteBarbViewController& barb = Barb();
    std::set<int> won;
    for (uint32_t seed = 0; seed < 200; ++seed) {
        Random::Seed(seed);
        Window().DoRoll();
        ASSERT_EQ(Window().State(), UIRoulette::RouletteState::Rolling);
        // Runs in steps of 0.1 seconds and gives up after 10, so a wheel that does not stop fails
        // the range of 4 to 8 instead of hanging the test.
        double seconds = 0;
        while (!IsAtRest() && seconds < 10) Frames(1, 0.1), seconds += 0.1;
        ASSERT_TRUE(seconds >= 4 && seconds <= 8) << seconds;
        const int sector = SectorDrawnUnderPointer();
        ASSERT_EQ(barb.CurrentSector(), sector);
        ASSERT_TRUE(Wheel().CurrentReward.IsSameStack(Wheel().CurrentPrizes.at(size_t(sector))));
        won.insert(sector);
        ASSERT_TRUE(Window().TakeReward(1));
    }
    // Also guards against a wheel that agrees with itself by stopping at the same few places.
    EXPECT_EQ(won.size(), size_t(Sectors));
}

TEST_F(Roulette, ASpinTicksLowerAndLowerAndAllocatesOnlyTheTextsOfASectorChange) {
    Start();
    Give("token", 1);
    Open();
    static int changes;
    changes = 0;
    static_cast<IBarbViewController&>(Barb()).OnChangeReward.Add<[] { ++changes; }>();
    Window().DoRoll();
    RunFor(1);
    size_t quietFrames = 0;
    for (int i = 0; i < 200 && !IsAtRest(); ++i) {
        const int before = changes;
        const size_t allocations = AllocationsIn([] { Frames(); });
        // A new sector may set texts and allocate, so its frame is skipped; the others must do
        // without.
        if (changes != before) continue;
        EXPECT_EQ(allocations, 0u);
        ++quietFrames;
    }
    // Without this the test would also pass if no frame had been measured.
    EXPECT_GT(quietFrames, 100u);
}

TEST_F(Roulette, AFastWheelCanBeWhirledAgain) {
    Start();
    Open();
    auto& body = WidgetAt<HingedBody>("Roulette/disc");
    static int starts;
    starts = 0;
    static_cast<IBarbViewController&>(Barb()).OnStart.Add<[] { ++starts; }>();
    Barb().Run();
    // The first Run, from standstill, made one start. At 80 another Run is ignored, while at 150
    // it counts in either direction, so the limit goes by the speed without its sign.
    for (auto [speed, expected] : {std::pair(80.f, 1), {-150.f, 2}, {150.f, 3}}) {
        body.SetAngularSpeed(speed);
        Barb().Run();
        EXPECT_EQ(starts, expected) << speed;
    }
    for (int sector : {0, 3, 7}) {
        Barb().SetCurrentSector(sector);
        Frames();
        EXPECT_EQ(SectorDrawnUnderPointer(), sector);
        EXPECT_EQ(Barb().GetReward().Count(), Wheel().CurrentPrizes[size_t(sector)].Count());
    }
    // Sector -1 is the one before 0, which is 7, so the two angles may differ by whole turns.
    EXPECT_NEAR(Repeat(Barb().GetSectorAngle(-1) - Barb().GetSectorAngle(7), 360), 0, 0.01);
}

TEST_F(Roulette, TheWindowShowsTheStockThatASpinLeavesAndStaysOpenMeanwhile) {
    Casino(R"("item": "token", "count": 2)");
    Start();
    Give("token", 5);
    Open();
    EXPECT_EQ(TextOf("Roulette/chips/label"), "5/2");
    EXPECT_FALSE(FindWidget("Roulette/prizeIcon")) << "nothing is won yet";
    TapWidget("Roulette/roll");
    // Rolling takes nothing yet; the two tokens go when the prize is paid.
    EXPECT_EQ(Count("token"), 5);
    TestInterface::PressBack();
    Window().Close();
    RunFor(1);
    EXPECT_TRUE(Window().IsOpened());
    EXPECT_FALSE(FindWidget("Roulette/roll"));
    ASSERT_TRUE(RunUntil(IsAtRest));
    // Paying clears the wheel's reward, so its kind and amount are kept here for the checks.
    const Item won = Wheel().CurrentReward.Clone();
    RunFor(2);
    EXPECT_EQ(TextOf("Roulette/prizeCount"), Format("x{0}", 2 * won.Count()));
    EXPECT_THAT(TextOf("Roulette/take"), testing::EndsWith(Format(" {0}", 2 * won.Count())));
    // As the take button does, and not twice.
    Player::OnLevelUp(Me());
    EXPECT_EQ(Items().ItemCount(won.Id()), 2 * won.Count());
    EXPECT_EQ(Count("token"), 3);
    EXPECT_EQ(TextOf("Roulette/chips/label"), "3/2");
    // Closing pays a prize that is still waiting, so here it must find none.
    TestInterface::PressBack();
    RunFor(1);
    EXPECT_EQ(Items().ItemCount(won.Id()), 2 * won.Count());
    EXPECT_FALSE(Window().IsOpened());
}

TEST_F(Roulette, WithoutAWheelTheWindowClosesAndStaysSo) {
    Start();
    Give("token", 1);
    Open();
    Window().DoRoll();
    // The wheel goes in mid spin, so the window has no entity left to give the reward to.
    Wheel().Destroy();
    RunFor(10);
    EXPECT_FALSE(Window().IsOpened());
    Player::OnLevelUp(Me());
    EXPECT_FALSE(Window().Open());
}

TEST_F(Roulette, OneSectorIsLitAtATime) {
    SceneObject& ui = BuildUi(R"({ "children": [
        { "name": "a", "parts": ["UIRouletteSector"], "modeSwitcher": { "ModeObjects": [{}, { "Objects": ["#a/lit"] }] }, "children": [{ "name": "lit" }] },
        { "name": "b", "parts": ["UIRouletteSector"], "modeSwitcher": { "ModeObjects": [{}, { "Objects": ["#b/lit"] }] }, "children": [{ "name": "lit" }] } ] })");
    for (auto [lit, dark] : {std::pair("a", "b"), {"b", "a"}}) {
        UIRouletteSector::SetCurrentlySelected(ui.FindChild(lit)->GetComponent<UIRouletteSector>());
        EXPECT_TRUE(ui.FindChild(Format("{0}/lit", lit))->IsActive());
        // In the first round nothing was selected before, so b has not been put out yet and is not
        // asked.
        if (std::string_view(lit) == "b") EXPECT_FALSE(ui.FindChild(Format("{0}/lit", dark))->IsActive());
    }
}

TEST_F(Roulette, APriceStandsBesideWhatThePlayerHas) {
    StartPlayer();
    Give("token", 5);
    auto& price = *BuildUi(R"({ "priceItemView": { "priceItem": "#tile", "textX": "#amount" }, "children": [
        { "name": "tile", "use": "widgets/ItemTile", "parts": ["ClickableItemPrefab"] }, { "name": "amount", "text": {} } ] })")
                       .GetComponent<PriceItemView>();
    // A price of 1 shows the stock alone. Above that the price is added, and 5 against 7 takes the
    // bad colour.
    for (auto [needed, shown, isEnough] : {std::tuple(1, "5", true), {2, "5/2", true}, {7, "5/7", false}}) {
        price.Init(Stack("token", needed));
        EXPECT_EQ(TextOf("amount"), shown);
        EXPECT_EQ(WidgetAt<Text>("amount").GetColor() == FontColorSettings::BadColor(), !isEnough);
    }
}
