/*
 * Tests the repair of a broken entity, from the price for starting, over the time, to the price
 * for finishing. Each test declares an arch with its own packs; a tap opens the dialog with the
 * price, and Confirm() presses its button. The view goes from Broken over Repairing and Completed
 * to Normal, and skips what a pack has no time or price for. Restarts between the steps check that
 * the saved state is enough to go on.
 */
#include "economy/pricing/GamePricing.h"
#include "economy/shop/NewsReport.h"
#include "entities/RepairTest.h"
#include "entities/construction/tent/TentSpawner.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/RepairableViewModeController.h"

namespace {

using Modes = RepairableViewModeController::Modes;

int starts = 0, repairs = 0;

class RepairableComponent : public RepairTest {
protected:
    RepairableComponent() {
        ComponentRepairable::OnRepairStart.Add<[] { ++starts; }>();
        ComponentRepairable::OnRepaired.Add<[] { ++repairs; }>();
    }

    // The component stands before the map's, which then meets a view that is hidden already.
    void StartWithArch(std::string_view packs, std::string_view members = "") {
        EntityKind("arch", Format(R"({ "prefab": "repair/Gazebo", "components": {
            "Repairable": { "isRepairable": true, "repairingDataPacks": [ {0} ], {1} }, "MAP": { "Size": [2, 2, 2] } } })",
                                  packs, members));
        Start();
        Create("arch", Plot);
    }

    // Looked up at each call, since a restart replaces the entities. The default argument of
    // State() is evaluated anew each time as well.
    static EntityBase& Arch() { return Find("arch"); }
    static ComponentRepairableData& State(EntityBase& entity = Arch()) {
        return *entity.GetData<ComponentRepairableData>();
    }
    static RepairableViewModeController& View() { return *Arch().GetViewComponent<RepairableViewModeController>(); }
    static bool HasScaffold() { return Arch().GetViewComponent<Tent::TentSpawner>()->EventReciever(); }
    static bool IsSeen() { return Arch().ViewGameObject()->IsActive(); }
    static void Confirm() { InDialog<GUIController::ButtonConfirm>()->Action(); }
    // at() throws on an empty list, so a dialog that asks for nothing fails the test.
    static double AskedCoins() { return InDialog<GUIController::ItemList>()->Items.at(0).Count(); }
};

TEST_F(RepairableComponent, ThePackGoesByTheCountOfRepairsBegun) {
    // maxCount is a running total: repairs 1 and 2 cost 1, the third costs 2, and -1 sets no limit
    // for the rest at 3. Together that is 10 of the 100 coins.
    StartWithArch(R"({ "maxCount": 2, "StartPrice": { "coins": 1 }, "time": 50 },
                     { "maxCount": 3, "StartPrice": { "coins": 2 }, "time": 50 },
                     { "maxCount": -1, "StartPrice": { "coins": 3 }, "time": 50 })");
    std::vector<double> prices;
    for (int i = 0; i < 5; ++i) {
        TapOn(Create("arch", {-2.f * float(i), 0, 0}));
        prices.push_back(AskedCoins());
        Confirm();
        // The reload after the second repair shows that the count of those begun is kept.
        if (i == 1) SaveAndReload();
    }
    EXPECT_THAT(prices, testing::ElementsAre(1, 1, 2, 3, 3));
    EXPECT_EQ(Count("coins"), 90);
}

TEST_F(RepairableComponent, ARefusalTellsTheLevelTheQuestOrTheLimit) {
    StartWithArch(R"({ "maxCount": 1, "StartPrice": { "coins": 1 },
                       "repairedRequired": { "RequiredLevel": 3, "QuestsStarted": ["milk"] } })");
    EntityBase& second = Create("arch");
    // Two arches stand there, yet the news for level 3 name the kind once, and level 4 has nothing
    // new.
    EXPECT_EQ(NewsReport::CreateReport(3).Unlocked.size(), 1u);
    EXPECT_EQ(NewsReport::CreateReport(4).Unlocked.size(), 0u);
    // The reasons come in a fixed order: first the level, then the quest, and the limit last.
    EXPECT_THAT(TapOn(Arch()), testing::EndsWith("Reach level 3 first"));
    Me().SetLevel(3);
    EXPECT_EQ(TapOn(Arch()), "You need the quest “Milk” first");
    Quests().QuestBegin(Quest("milk"));
    TapOn(Arch());
    Confirm();
    // With no time and no finishing price, the payment alone completes the repair.
    EXPECT_EQ(View().Mode(), Modes::Normal);
    EXPECT_EQ(TapOn(second), "No more of these can be repaired");
}

TEST_F(RepairableComponent, EveryStateSurvivesARestartAndNothingIsPaidTwice) {
    StartWithArch(R"({ "StartPrice": { "coins": 10 }, "FinalizePrice": { "coins": 5 }, "time": 100 })");
    Restart();
    EXPECT_EQ(View().Mode(), Modes::Broken);
    EXPECT_FALSE(HasScaffold());
    TapOn(Arch());
    Confirm();
    // A second press on the same dialog must not pay again. In the end 10 and 5 are gone, which
    // leaves 85.
    Confirm();
    Restart(50);
    EXPECT_EQ(View().Mode(), Modes::Repairing);
    EXPECT_TRUE(HasScaffold());
    RunFor(3);
    EXPECT_EQ(AllocationsIn([] { Frames(70); }), 0u);
    // 50 passed during the first restart and 60 pass now, which is more than the 100 needed.
    Restart(60);
    EXPECT_EQ(View().Mode(), Modes::Completed);

    TapOn(Arch());
    EXPECT_EQ(AskedCoins(), 5);
    Confirm();
    Confirm();
    EXPECT_EQ(View().Mode(), Modes::Completed) << "until the parcel bursts";
    // Restarting before the scaffold has opened goes straight to the repaired look, and the repair
    // is still told once.
    Restart();
    EXPECT_EQ(View().Mode(), Modes::Normal);
    EXPECT_FALSE(HasScaffold());
    EXPECT_FALSE(View().OnTap(true));
    EXPECT_EQ(Count("coins"), 85);
    EXPECT_EQ(repairs, 1);
    EXPECT_TRUE(State().Serialize()["isr"].IsText());
}

TEST_F(RepairableComponent, ItsTimeRunsOutOrIsBoughtAndTheScaffoldOpens) {
    StartWithArch(R"({ "StartPrice": { "coins": 10 }, "time": 100 })");
    EntityBase& second = Create("arch");
    for (EntityBase* arch : {&Arch(), &second}) TapOn(*arch), Confirm();
    // There are no gems yet, so nothing may change.
    View().SpeedUp();
    EXPECT_EQ(View().Mode(), Modes::Repairing) << "without gems";
    Give("gems", 50);
    View().SpeedUp();
    // The time is bought already, so the second call must not charge: one price for the full 100
    // is taken.
    View().SpeedUp();
    EXPECT_EQ(Count("gems"), 50 - GamePricing::SpeedUpPrice(100));
    TapOn(Arch());
    RunFor(1);
    EXPECT_EQ(View().Mode(), Modes::Normal);
    RunFor(3.5);
    EXPECT_FALSE(HasScaffold());

    // The clock goes back a day before the 101 pass. The second arch must still be done after its
    // 100 and not wait a day longer.
    Skip(-86'400);
    Skip(101);
    RunFor(0.2);
    EXPECT_EQ(second.GetViewComponent<RepairableViewModeController>()->Mode(), Modes::Completed);
}

TEST_F(RepairableComponent, WithoutATimeTheStartStaysPaidWhenTheFinishIsPutOff) {
    StartWithArch(R"({ "StartPrice": { "coins": 10 }, "FinalizePrice": { "coins": 5 } })");
    TapOn(Arch());
    Confirm();
    // With no time to wait, the dialog for finishing follows at once.
    EXPECT_EQ(AskedCoins(), 5);
    // Leaving here puts the finish off. The start must not be asked for again, so 15 coins go in
    // all.
    Restart();
    TapOn(Arch());
    Confirm();
    EXPECT_TRUE(State().IsRepaired());
    EXPECT_EQ(Count("coins"), 85);
}

TEST_F(RepairableComponent, AHiddenOneAppearsAtItsLevelButNotOnAFriendsFarm) {
    StartWithArch(R"({ "repairedRequired": { "RequiredLevel": 3 } })", R"("hiddenBeforeUnlocked": true)");
    // Hidden means that it isn't drawn and doesn't occupy its cells either.
    EXPECT_FALSE(IsSeen() || StandingAt(Plot - 0.5f));
    Me().Save();
    // Taken while the arch is still hidden, for the visit below.
    ProfileDictionary farm = Player::GetLastLoadedProfile();
    Me().SetLevel(3);
    // With neither price nor time the arch repairs itself when the level is reached.
    RunFor(2);
    EXPECT_TRUE(IsSeen() && ViewOf(Arch()).IsClickable());
    EXPECT_EQ(StandingAt(Plot - 0.5f), &Arch());
    EXPECT_EQ(View().Mode(), Modes::Normal);

    // Neither the friend's level 9 nor the player's own rise to 4 may reveal the arch there or
    // count as a repair.
    farm[ProfileKey::Level] = "9";
    VisitFriend(farm);
    Me().SetLevel(4);
    EXPECT_FALSE(IsSeen());
    EXPECT_EQ(repairs, 1);
}

TEST_F(RepairableComponent, AHiddenOneWithATimeStartsOnceAndEndsByItself) {
    StartWithArch(R"({ "repairedRequired": { "RequiredLevel": 3 }, "time": 100 })", R"("hiddenBeforeUnlocked": true)");
    Me().SetLevel(3);
    // The next level comes while the repair is running and must not start it again.
    Me().SetLevel(4);
    Frames(2);
    EXPECT_EQ(starts, 1);
    EXPECT_FALSE(IsSeen());
    // Nobody can tap a hidden arch, so the end of its time has to finish the repair and show it.
    Skip(101);
    RunFor(2);
    EXPECT_EQ(StandingAt(Plot - 0.5f), &Arch());
    EXPECT_EQ(View().Mode(), Modes::Normal);
    EXPECT_EQ(repairs, 1);
}

TEST_F(RepairableComponent, ASavedStateIsOutsideInput) {
    StartWithArch(R"({ "StartPrice": { "coins": 10 }, "time": 100 })");
    // The number 1 counts as repaired like the saved text. The text "2" doesn't, and a negative
    // time is no time at all. An object is ignored, a huge time keeps the repair going, and a time
    // of 1 has run out.
    const std::pair<const char*, Modes> cases[] = {{R"("isr": 1)", Modes::Normal},
                                                   {R"("isr": "2", "rtm": -5)", Modes::Broken},
                                                   {R"("isr": {}, "rtm": 1e30)", Modes::Repairing},
                                                   {R"("rtm": 1)", Modes::Completed}};
    for (auto [state, mode] : cases) {
        LoadEntities(
            Format(R"({ "e": [{ "eId": 5, "sId": {0}, "cm": { "Repairable": { {1} } } }] })", Kind("arch").id, state));
        // Called in all four states and without gems: the mode must stay as it was loaded.
        View().SpeedUp();
        EXPECT_EQ(View().Mode(), mode) << state;
    }
}

}
