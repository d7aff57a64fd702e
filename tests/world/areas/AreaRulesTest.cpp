/*
 * Checks the rules by which land is bought, timed, opened, saved and used. AreaListener notes the
 * events of areas, their manager and the payment in one list, so a test can compare whole
 * sequences and empty the list between steps. Areas change through TryUnlock, SpeedUp, SetUnlocked
 * or a loaded section, while Pass, RunFor, Skip and Restart move the time. Prices and rewards
 * depend on what was bought before, so the order of steps within a test decides the expected
 * numbers.
 */
#include "AreaTest.h"

#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "world/areas/AreaInfoByOrder.h"
#include "world/areas/AreaPriceFiller.h"
#include "world/areas/AreaSavedata.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct AreaListener : Object {
    // Hears nothing from before it is made, so tests create it after Start to leave out the events
    // of setting up.
    AreaListener() {
        Area::OnGlobalUnlocked.Add<&AreaListener::Status>(this);
        Area::OnTimerBegin.Add<&AreaListener::Begin>(this);
        Area::OnTimerEnd.Add<&AreaListener::End>(this);
        Area::OnZoneUnlock.Add<&AreaListener::Bought>(this);
        AreaManager::OnAreaSelected.Add<&AreaListener::Selected>(this);
        AreaManager::OnAreasApplied.Add<&AreaListener::Applied>(this);
        Payment::OnBankWindowRequested.Add<&AreaListener::Bank>(this);
    }
    void Status(Area& area, bool open) { Note(open ? "open" : "locked", area); }
    void Begin(Area& area) { Note("begin", area); }
    void End(Area& area) { Note("end", area); }
    void Bought(Area& area) { Note("bought", area); }
    void Selected(Area& area) { Note("selected", area); }
    void Applied() { heard.push_back("applied"); }
    void Bank() { heard.push_back("bank"); }
    void Note(std::string_view what, Area& area) { heard.push_back(Format("{0} {1}", what, area.Index())); }
    std::vector<std::string> Take() { return std::exchange(heard, {}); }

    std::vector<std::string> heard;
};

}

using AreaRules = AreaTest;

TEST_F(AreaRules, AnAreaGoesFromLockedOverRunningAndReadyToOpen) {
    Start();
    auto listener = Make<AreaListener>();
    EXPECT_TRUE(At(1).IsClickable());
    EXPECT_FALSE(At(2).IsClickable());
    EXPECT_TRUE(At(3).IsClickable());

    EXPECT_TRUE(At(1).TryUnlock());
    // The state is told again for areas 0, 2 and 9, which did not change themselves, and the
    // purchase is told last.
    EXPECT_THAT(listener->Take(), ElementsAre("open 1", "open 0", "locked 2", "locked 9", "bought 1"));
    EXPECT_FALSE(At(1).TryUnlock());
    EXPECT_EQ(Count("coins"), 990);
    EXPECT_EQ(Count("medal"), 1);
    EXPECT_TRUE(At(2).IsClickable());
    EXPECT_TRUE(At(2).HaveError());

    EXPECT_TRUE(At(2).TryUnlock());
    EXPECT_EQ(NextPrice(), 30);
    EXPECT_FALSE(At(2).EnabledForOpen());
    // 598 of the 600 seconds leave the timer running, and RunFor crosses the end. That makes the
    // area ready; a second TryUnlock opens it and hands out the reward without charging again:
    // 1000 - 10 - 20 = 970 coins.
    Pass(598);
    EXPECT_FALSE(At(2).TryUnlock());
    EXPECT_THAT(listener->Take(), ElementsAre("begin 2"));
    RunFor(3.5);
    EXPECT_THAT(listener->Take(), ElementsAre("end 2"));
    EXPECT_FALSE(At(2).Unlocked());

    EXPECT_TRUE(At(2).TryUnlock());
    EXPECT_THAT(OpenOnes(), ElementsAre(0, 1, 2));
    EXPECT_THAT(AreaManager::AreasInProgress(), IsEmpty());
    EXPECT_EQ(Count("coins"), 970);
    EXPECT_EQ(Count("medal"), 11);
    EXPECT_FALSE(At(3).EnabledForOpen());
    Me().SetLevel(5);
    EXPECT_TRUE(At(3).EnabledForOpen());
    At(3).SetUnlocked(true);
    EXPECT_EQ(NextPrice(), 30);
}

TEST_F(AreaRules, SpeedingUpLeavesItReady) {
    Start();
    LoadZones(Format(R"({"o":[{"i":1,"t":{0},"tc":600},{"i":2,"t":{0},"tc":600}]})", Clocks::Time() + 600));
    auto listener = Make<AreaListener>();
    At(1).SpeedUp();
    EXPECT_THAT(listener->Take(), ElementsAre("bank"));
    EXPECT_TRUE(At(1).IsTimerRunning());

    // Worked out before paying, because the price follows from the time left. The second SpeedUp
    // must not charge again.
    const double price = GamePricing::SpeedUpPrice(int(At(1).UnlockFinishTime() - Clocks::Time()));
    Give("gems", 100);
    At(1).SpeedUp();
    At(1).SpeedUp();
    RunFor(1.5);
    EXPECT_EQ(Count("gems"), 100 - price);
    EXPECT_THAT(listener->Take(), ElementsAre("end 1"));
    EXPECT_FALSE(At(1).Unlocked());

    // A tap cuts the time left and announces the timer anew. With one second left the cut stops at
    // the present instead of putting the end in the past.
    const int64_t cut = GamePricing::TapSpeedUpTime(900), finish = At(2).UnlockFinishTime();
    EXPECT_EQ(At(2).SpeedUpTapTap(), finish - cut);
    EXPECT_THAT(listener->Take(), ElementsAre("begin 2"));
    At(2).SetUnlockFinishTime(Clocks::Time() + 1);
    EXPECT_EQ(At(2).SpeedUpTapTap(), Clocks::Time());
    RunFor(1.5);
    EXPECT_THAT(listener->Take(), ElementsAre("begin 2", "end 2"));
}

TEST_F(AreaRules, AClockThatWasAheadMakesItWaitNoLongerThanItWasToTake) {
    Start();
    // The stored end is a day ahead, but "tc" says the work takes 600 seconds, so the end is
    // pulled back to 600 from now. The same holds when the clock is set back while the game runs.
    LoadZones(Format(R"({"o":[{"i":1,"t":{0},"tc":600}]})", Clocks::Time() + 86'400));
    EXPECT_EQ(At(1).UnlockFinishTime(), Clocks::Time() + 600);
    Skip(-86'400);
    EXPECT_TRUE(RunUntil([] { return At(1).UnlockFinishTime() <= Clocks::Time() + 600; }, 2));
}

TEST_F(AreaRules, TheSaveHoldsWhatIsOpenOrPaidFor) {
    Start();
    EXPECT_FALSE(SavedSection("zn"));
    At(1).TryUnlock();
    At(2).TryUnlock();
    const int64_t finish = Clocks::Time() + 600;
    // An open area is stored by its index alone, a running one with its end in "t" and its full
    // length in "tc", which stays 600 after the restart although less is left.
    EXPECT_EQ(SavedSection("zn").ToJson(), Format(R"({"o":[{"i":1},{"i":2,"t":{0},"tc":600}]})", finish));

    Restart(300);
    EXPECT_EQ(At(2).UnlockFinishTime(), finish);
    EXPECT_EQ(At(2).UnlockTimeCashed(), 600);
    EXPECT_THAT(OpenOnes(), ElementsAre(0, 1));

    Restart(400);
    EXPECT_EQ(SavedSection("zn").ToJson(), R"({"o":[{"i":1},{"i":2}]})");
    EXPECT_THAT(AreaManager::AreasInProgress(), IsEmpty());
    EXPECT_EQ(Count("medal"), 1) << "none for the one that was cleared while he was away";
}

TEST_F(AreaRules, ALoadTellsOfEachChangedAreaAndThenOfAll) {
    Start();
    auto listener = Make<AreaListener>();
    // Area 2 is told first for its change, then the areas from 0 to 9 in order, and "applied"
    // closes the load.
    LoadZones(R"({"o":[{"i":2}]})");
    EXPECT_THAT(listener->Take(), ElementsAre("open 2", "open 0", "locked 1", "open 2", "locked 3", "locked 4",
                                              "locked 5", "locked 6", "locked 7", "open 8", "locked 9", "applied"));
}

TEST_F(AreaRules, TheReaderTakesWhatMakesSense) {
    Start();
    // Broken entries are skipped without losing the good one beside them. An end that is past or
    // no number leaves the area open, and of two entries for one area the one without a timer wins
    // in either order. Area 0 stays open even with a far-off end, and index 40 opens 5 and 6
    // together.
    struct {
        const char* section;
        std::vector<int> open;
        size_t inProgress = 0;
    } cases[] = {
        {R"({"o":[{"i":40}]})", {0, 5, 6}},
        {R"({"o":{"i":1}})", {0}},
        {R"({"o":[7,null,{},{"i":"x"},{"i":-1},{"i":1e99},{"i":77},{"i":2}]})", {0, 2}},
        {R"({"o":[{"i":1,"t":-5},{"i":2,"t":1},{"i":3,"t":[]}]})", {0, 1, 2, 3}},
        {R"({"o":[{"i":0,"t":1e99},{"i":1,"t":1e99},{"i":1},{"i":2},{"i":2,"t":1e99}]})", {0, 1, 2}},
        {R"({"o":[{"i":1,"t":1e99,"tc":-1e99}]})", {0}, 1},
        {"", {0}},
    };
    for (const auto& c : cases) {
        LoadZones(c.section);
        EXPECT_EQ(OpenOnes(), c.open) << c.section;
        EXPECT_EQ(AreaManager::AreasInProgress().size(), c.inProgress) << c.section;
    }
}

TEST_F(AreaRules, AFriendsFarmHasItsOwnLandAndSellsNone) {
    Start();
    At(1).TryUnlock();
    Give("gems", 100);
    auto listener = Make<AreaListener>();
    VisitFriend({{"zn", Format(R"({"o":[{"i":4},{"i":5,"t":{0}}]})", Clocks::Time() + 500)}});
    EXPECT_THAT(OpenOnes(), ElementsAre(0, 4));

    // Drops the events of the visit itself, so the list shows whether tapping, buying or speeding
    // up did something on the friend's land.
    listener->Take();
    WorldTouches::LookAt(At(2).Center());
    WorldTouches::Tap(At(2).Center());
    EXPECT_FALSE(At(3).TryUnlock());
    At(5).SpeedUp();
    EXPECT_THAT(listener->Take(), IsEmpty());
    EXPECT_EQ(SavedSection("zn").ToJson(), R"({"o":[{"i":1}]})");

    ReturnHome();
    EXPECT_THAT(OpenOnes(), ElementsAre(0, 1));
    EXPECT_THAT(AreaManager::AreasInProgress(), IsEmpty());
    EXPECT_EQ(Count("gems"), 100);
}

TEST_F(AreaRules, ATapSelectsOnlyLockedNormalLandAlsoThroughItsTrees) {
    Start();
    auto listener = Make<AreaListener>();
    const Vector3 crown = Find("tree").Position() + Vector3(0, 1.5f, 0);
    std::pair<Vector3, std::vector<std::string>> cases[] = {
        {At(2).Center(), {"selected 2"}},
        {crown, {"selected 1"}},
        {At(0).Center(), {}},
        {At(8).Center(), {}},
        {At(9).Center(), {}},
        {{0, 0, -10}, {}},
    };
    for (const auto& [point, expected] : cases) {
        WorldTouches::LookAt(point);
        WorldTouches::Tap(point);
        EXPECT_EQ(listener->Take(), expected) << point.x << ", " << point.z;
    }
}

TEST_F(AreaRules, WhatStandsOnLockedLandWaitsForIt) {
    Start({.manager = R"("disableDragFromLockedAreas": true)"});
    auto tree = [](int number) -> EntityBase& { return *Entities().GetEntityByID(EntityIDs::Authored(number)); };
    EXPECT_EQ(Area::GetDefaultArea(tree(1).ID()), &At(1));
    EXPECT_FALSE(MapOf(tree(1)).IsClickable());
    EXPECT_FALSE(MapOf(tree(2)).IsDraggable());

    // The two rules are independent: on area 8 nothing new may stand, yet what is there may leave.
    struct {
        Vector3 place;
        bool mayStand, mayLeave;
    } cases[] = {{At(0).Center(), true, true},
                 {At(2).Center(), false, false},
                 {At(8).Center(), false, true},
                 {{0, 0, -10}, false, false}};
    for (const auto& c : cases) {
        MapObject& built = ViewOf(Create("tree", c.place + Vector3(0.5f, 0, 0.5f)));
        // Set to true beforehand because IsDragAllowed reports through it, so a false can come
        // from the call alone.
        bool mayLeave = true;
        Map::IsDragAllowed(built, mayLeave);
        EXPECT_EQ(mayLeave, c.mayLeave);
        EXPECT_EQ(Map::CheckFreeSpace(&built, built.GetObject().Position()), c.mayStand);
    }

    At(1).TryUnlock();
    EXPECT_TRUE(MapOf(tree(1)).IsClickable());

    // As in a profile from before the areas: a tree was carried off, and others built on land that is now locked.
    tree(1).SetViewObjectPosition({-13.5f, 0, -1.5f});
    Me().Save();
    // Locks area 1 again. The tree moved to area 0 and the one built on area 2 both stay usable,
    // unlike an authored tree on its own locked land.
    LoadZones("");
    EXPECT_TRUE(MapOf(tree(1)).IsClickable());
    ASSERT_TRUE(StandingAt(cases[1].place + 0.5f));
    EXPECT_TRUE(MapOf(*StandingAt(cases[1].place + 0.5f)).IsClickable());
}

TEST_F(AreaRules, WanderPointsAreTheCellsThatNothingCoversOrHides) {
    Start();
    auto drawn = [](Area* area) {
        std::set<Node*> nodes;
        // If the draws are even, 400 are enough to hit all of 32 cells: the chance to miss one is
        // about 1 in 10,000.
        for (int i = 0; i < 400; ++i)
            nodes.insert(
                Map::Instance()->NodeAt(area ? AreaManager::GetVisiblePoint(area) : AreaManager::GetVisiblePoint()));
        return nodes;
    };
    auto bare = [](Area& area) {
        std::set<Node*> nodes(area.Nodes().begin(), area.Nodes().end());
        std::erase_if(nodes, [](Node* node) { return node->Count() > 0; });
        return nodes;
    };
    EntityBase& tree = Create("tree", {-13.5f, 0, -1.5f});
    EXPECT_LT(bare(At(0)).size(), 15u);
    EXPECT_EQ(drawn(nullptr), bare(At(0)));
    tree.SetViewObjectPosition({-3.5f, 0, -1.5f});
    ViewOf(tree).ApplyToMap();
    EXPECT_EQ(drawn(nullptr).size(), 16u);
    EXPECT_EQ(drawn(&At(2)), bare(At(2)));

    // Gives area 7's 16 cells to area 6, which then has 32 to draw from. Index 99 belongs to no
    // area, so area 6 is back to its own 16.
    AreaManager::AreaSet(At(7).ZoneBorder(), 6);
    EXPECT_EQ(drawn(&At(6)).size(), 32u);
    EXPECT_TRUE(At(7).IsInside(AreaManager::GetVisiblePoint(&At(7))));
    AreaManager::AreaSet(At(7).ZoneBorder(), 99);
    EXPECT_EQ(drawn(&At(6)).size(), 16u);
    EXPECT_EQ(AreaManager::GetVisiblePoint(nullptr), Vector3());
}

TEST_F(AreaRules, PricesBySizeCountWhatIsOpenOrPaidFor) {
    Start({.controller = R"("areaInfoBySize": {
        "areaPrice": [{ "item": "coins", "count": "S + T + C" }, { "item": "gems", "count": "C - 1" }],
        "areaReward": [{ "item": "medal", "count": "S / 8 + C" }, { "item": "gems", "count": 0 }] })"});
    // The figures fit S = 16, T = 1 and C = 0: 17 coins and 16 / 8 + 0 = 2 medals, while C - 1 =
    // -1 drops the gems. After the purchase T = 17 and C = 1 give 34 coins, and gems at 0 stay in
    // the list.
    EXPECT_EQ(At(1).Price()->size(), 1u);
    EXPECT_EQ(At(1).Reward()->size(), 2u);
    EXPECT_EQ(At(1).Reward()->at(0).Count(), 2);
    EXPECT_EQ(At(1).UnlockTime(), 16 * 180);

    At(1).TryUnlock();
    EXPECT_EQ(Count("coins"), 1000 - 17);
    EXPECT_EQ(NextPrice(), 34);
    EXPECT_EQ(At(2).Price()->size(), 2u);
    EXPECT_EQ(At(2).UnlockTime(), 2937);

    AreaInfoController& prices = *AreaManager::Controller();
    EXPECT_EQ(prices.GetAreaUnlockable(At(3)), "Reach level 5 first");
    // Area 1 is paid for but still on its timer, so it does not yet open the way to area 2.
    EXPECT_EQ(prices.GetAreaUnlockable(At(2)), Language::Get("NeighboursFirst"));
    EXPECT_EQ(prices.GetAreaUnlockable(At(9)), std::nullopt);
    EXPECT_EQ(prices.GetAreaPrice(At(2), ItemList{Stack("medal", 3)})->at(0).Count(), 3);
    EXPECT_EQ(prices.GetAreaUnlockTime(At(2), 0), 0);
}

TEST_F(AreaRules, WithoutPricesNothingIsSold) {
    Start({.controller = ""});
    EXPECT_FALSE(At(1).TryUnlock());
    EXPECT_TRUE(TookOneError("no price"));
    EXPECT_FALSE(At(1).Unlocked());
}

TEST_F(AreaRules, AnEmptySlotIsAFreeRowThatTheAuthorsAidsPassOver) {
    Start({.controller = R"("areaInfoByOrder": { "OrderedInfo": [null,
               { "Price": { "coins": 5 }, "Rewards": { "coins": 2 } }, { "Price": { "coins": 6 } }, { "Price": { "coins": 7 } }] },
               "areaPriceFiller": { "areaController": "#.", "price": "gems", "reward": "medal" })"});
    auto& table = dynamic_cast<AreaInfoByOrder&>(*AreaManager::Controller());
    // Changes the kinds of row 1 to gems and medals, reports row 2, which has no rewards, and
    // leaves row 3 with its coins.
    table.GetComponent<AreaPriceFiller>()->Fill();
    EXPECT_TRUE(TookOneError("Row 2"));
    EXPECT_EQ(table.OrderedInfo[3]->Price[0].Name(), "coins");

    // Slot 0 is null and stands for a free purchase, so the 1000 coins stay.
    EXPECT_TRUE(At(1).TryUnlock());
    EXPECT_EQ(Count("coins"), 1000);
    EXPECT_EQ(Count("medal"), 2);
    EXPECT_EQ(At(2).Price()->at(0).Name(), "gems");

    // SelfTest returns true when it finds something, here the empty reward added below.
    EXPECT_FALSE(AreaSavedata::Current()->SelfTest());
    table.OrderedInfo[2]->Rewards.emplace_back();
    EXPECT_TRUE(AreaSavedata::Current()->SelfTest());
    EXPECT_TRUE(TookOneError("Zones. 2. Rewards of area with index 2 in AreaInfoByOrder contains null"));
}
