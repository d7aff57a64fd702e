/*
 * Takes a delivery depot through its cycle: orders are drawn into boxes, paid or dropped, the
 * depot goes away for a timeout, comes back, gives its rewards and draws new orders. The fixture
 * writes the order tables and the depot's kind, then drives the controller directly, without a
 * window. Events are gathered as words in one static text, so a test can check their order. Time
 * moves by Skip, and only running the game afterwards lets the events come.
 */
#include "core/time/Clocks.h"
#include "economy/pricing/GamePricing.h"
#include "quests/orders/Tasks.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "support/EntityTest.h"

namespace {

using Controller = MultiDeliveryController;
using testing::ElementsAre;

// A building whose orders ask for 2 of one kind of goods, for 7 "pip".
class Delivery : public EntityTest {
protected:
    Delivery() {
        for (std::string_view kind : {"plum", "fig", "nut"}) ItemKind(kind, "goods", R"("BasicPrice": 5)");
        ItemKind("pip");
        Orders(1, {"plum"});
        told.clear();
    }

    // Every order kind asks for its goods in turn.
    static void Orders(int id, const std::vector<std::string_view>& goods,
                       std::string_view reward = R"("item": "pip", "count": 7)") {
        // With one kind of goods all sixty orders ask for the same, so it doesn't matter which of
        // them is drawn.
        std::string orders;
        for (int i = 0; i < 60; ++i)
            orders += Format(R"({ "ID": {0}, "Tasks": [{ "{1}": 2 }], "Rewards": [{ {2} }] },)", i,
                             goods[size_t(i) % goods.size()], reward);
        Data(Format("tables/orders/kind{0}.json", id),
             Format(R"({ "id": {0}, "PremadeQuests": [{1}] })", 30000 + id, orders));
    }

    // The members go last into the behaviour, where a key given again replaces the earlier one.
    // With 2 + L boxes, a player of level 1 has three.
    EntityMultiDelivery& Start(std::string_view members = "") {
        EntityKind("depot",
                   Format(R"({ "behaviour": { "is": "EntityMultiDelivery", "deliveryTargets": [{ "TaskId": 30001 }],
            "boxCount": "2 + L", "timeout": ["600", "900", "1200"], {0} } })",
                          members));
        StartPlayer(R"({ "use": "services/Pricing" })");
        return Create<EntityMultiDelivery>("depot");
    }
    static EntityMultiDelivery& Depot() { return Find<EntityMultiDelivery>("depot"); }

    static void Fill(EntityMultiDelivery& depot) {
        Give("plum", 2.0 * double(depot.Requests.size()));
        // The loop runs over a copy, so it doesn't depend on what the calls do to the depot's
        // list.
        for (const SharedOrder& order : std::vector(depot.Requests)) Controller::CompleteRequest(depot, order, nullptr);
    }
    static void TakeAll(EntityMultiDelivery& depot) {
        for (const SharedOrder& order : std::vector(depot.Requests)) Controller::GetReward(depot, order, nullptr);
    }
    // Of each box: what is wanted, "done" or "-".
    static std::vector<std::string> Boxes(const EntityMultiDelivery& depot) {
        std::vector<std::string> boxes;
        for (const SharedOrder& order : depot.Requests)
            boxes.push_back(!order ? "-" : order->IsComplete() ? "done" : order->Tasks.at(0).Name());
        return boxes;
    }

    // These handlers are template arguments and can't capture anything, which is why the text they
    // add to is static.
    static void Listen() {
        Controller::OnGenerate.Add<[] { told += "generate "; }>();
        Controller::OnTimerFinished.Add<[] { told += "back "; }>();
        Controller::OnRequestComplete.Add<[] { told += "paid "; }>();
        Controller::OnDropRequest.Add<[] { told += "dropped "; }>();
        Controller::OnAllRequestComplete.Add<[] { told += "away "; }>();
        Controller::OnRewardGet.Add<[] { told += "reward "; }>();
    }
    // The wall clock jumps, and what was waiting for it runs.
    static void Elapse(double seconds) {
        Skip(seconds);
        RunFor(0.3);
    }
    // Hands over the words since the last call and forgets them, so each expectation covers only
    // its own stretch.
    static std::string Told() { return std::exchange(told, ""); }

    static inline std::string told;
};

}

TEST_F(Delivery, ACycleRunsFromPaidBoxesOverTheTripToTheRewardsAndNewOrders) {
    Listen();
    EntityMultiDelivery& depot = Start();
    EXPECT_EQ(Told(), "generate ");
    // The first trip is no trip.
    Fill(depot);
    EXPECT_EQ(Told(), "paid paid paid away ");
    EXPECT_TRUE(depot.IsTimerFinished());
    Elapse(2);
    EXPECT_EQ(Told(), "back ");
    TakeAll(depot);
    EXPECT_EQ(Count("pip"), 21);
    EXPECT_EQ(Count("plum"), 0);
    // New orders take a moment: half a second after the rewards there are none yet, after three
    // seconds there are.
    RunFor(0.5);
    EXPECT_EQ(Told(), "reward reward reward ");
    RunFor(2.5);
    EXPECT_EQ(Told(), "generate ");

    Fill(depot);
    EXPECT_EQ(depot.SecondsTillArrival(), 600);
    TakeAll(depot);  // only the view asks whether it is back
    EXPECT_EQ(Count("pip"), 42);
}

TEST_F(Delivery, EachDroppedOrderMakesTheTripLongerUntilTheRewardsAreTaken) {
    EntityMultiDelivery& depot = Start();
    // A new depot makes its first trip in no time. Setting this ends that state, so the next trip
    // lasts its full timeout.
    depot.arriveTime = EntityMultiDelivery::NoTimer;
    std::vector<int> times{depot.Timeout()};
    for (const SharedOrder& order : std::vector(depot.Requests)) {
        EXPECT_TRUE(Controller::DropRequest(depot, order));
        EXPECT_FALSE(Controller::DropRequest(depot, order));
        // The number of drops picks the entry and stops at the last one: 0, 1, 2 and 3 drops give
        // 600, 900, 1200 and 1200.
        times.push_back(depot.Timeout());
    }
    EXPECT_THAT(times, ElementsAre(600, 900, 1200, 1200));
    EXPECT_EQ(depot.SecondsTillArrival(), 1200);
    // Dropping every box sends the depot away as well, and it comes back with new orders instead
    // of rewards.
    Elapse(1202);
    EXPECT_THAT(Boxes(depot), ElementsAre("plum", "plum", "plum"));
    Fill(depot);
    // The three drops still count for this trip, so the wait has to outlast 1200 seconds, not 600.
    Elapse(1300);
    TakeAll(depot);
    RunFor(3);
    EXPECT_EQ(depot.Timeout(), 600);
}

TEST_F(Delivery, AClockSetBackMakesNoTripLongerThanTheNext) {
    EntityMultiDelivery& depot = Start();
    depot.arriveTime = EntityMultiDelivery::NoTimer;
    Fill(depot);
    // A day back would leave 600 + 86400 seconds to wait, but the rest is cut to one timeout.
    Skip(-86'400);
    EXPECT_EQ(depot.SecondsTillArrival(), 600);
    Restart(-86'400);
    EXPECT_EQ(Depot().SecondsTillArrival(), 600);
    Listen();
    // The cut holds for the event too, not just for the number of seconds given out.
    Elapse(602);
    EXPECT_EQ(Told(), "back ");
}

TEST_F(Delivery, NoTwoBoxesAskForTheSameAsFarAsTheTriesAllow) {
    static int drawn;
    // The counter is static for the handler's sake and would keep its value if the test ran again
    // in the same process.
    drawn = 0;
    Tasks::OnGlobalQuestNew.Add<[] { ++drawn; }>();
    EntityMultiDelivery& depot = Start(R"("useUniqueRequests": true)");
    // There are only plums, so each box after the first clashes. Eleven draws beyond the three are
    // made before a repeat is accepted.
    EXPECT_EQ(drawn, 3 + 11);
    EXPECT_EQ(Items().GetItemRequested(ItemId("plum")), 3 * 2) << "those that were drawn again ask for nothing";
    Give("plum", 2);
    Controller::CompleteRequest(depot, depot.Requests[1], nullptr);
    EXPECT_EQ(Items().GetItemRequested(ItemId("plum")), 2 * 2) << "nor do those that are paid";

    // What was paid for stays, and the open one makes way for it.
    depot.Requests[2]->State = QuestState::Complete;
    const SharedOrder paid = depot.Requests[2];
    // Box 0 can only get plums again, which the paid box 2 wants as well. Comparing the pointers
    // shows that the very same order stayed.
    Controller::GenerateRequests(depot, 0);
    EXPECT_EQ(depot.Requests[2], paid);
}

TEST_F(Delivery, TheFirstSetMayComeAsDone) {
    EntityMultiDelivery& depot = Start(R"("firstFreeReward": true)");
    EXPECT_THAT(Boxes(depot), ElementsAre("done", "done", "done"));
    EXPECT_TRUE(depot.IsTimerFinished());
    // Nobody gave any plums: the three rewards of 7 come from orders that were never paid.
    TakeAll(depot);
    RunFor(3);
    EXPECT_THAT(Boxes(depot), ElementsAre("plum", "plum", "plum"));
    EXPECT_EQ(Count("pip"), 21);
}

TEST_F(Delivery, ALevelUpAddsABoxAndKeepsTheOthers) {
    EntityMultiDelivery& depot = Start();
    const std::vector<SharedOrder> before = depot.Requests;
    Me().SetLevel(2);
    // At level 2 the formula gives four boxes. The test raises the event itself, and the three old
    // orders must stay the same objects in the same places.
    Player::OnLevelUp(Me());
    ASSERT_EQ(depot.Requests.size(), 4u);
    EXPECT_TRUE(std::ranges::equal(before, std::span(depot.Requests).first(3)));
    EXPECT_TRUE(depot.Requests[3]);
}

TEST_F(Delivery, ATripGoesOnWhileTheGameIsClosedAndEndsAtItsSecond) {
    EntityMultiDelivery& depot = Start();
    depot.arriveTime = EntityMultiDelivery::NoTimer;
    Fill(depot);
    const int64_t arrival = depot.arriveTime;
    Restart(100);
    EXPECT_EQ(Depot().arriveTime, arrival);
    EXPECT_THAT(Boxes(Depot()), ElementsAre("done", "done", "done"));
    Listen();
    // Counted from the clock as it is now, this stops one second short of the arrival, so half a
    // second of running must stay silent.
    Skip(double(arrival - Clocks::Time()) - 1);
    RunFor(0.5);
    EXPECT_EQ(Told(), "");
    RunFor(3);
    EXPECT_EQ(Told(), "back ");
}

TEST_F(Delivery, ASaveWithTooManyOrdersKeepsThosePaidAndABrokenOneHarmsNothing) {
    EntityMultiDelivery& depot = Start();
    const JsonObject good = depot.Serialize();
    EXPECT_TRUE(good["dr"].IsText() && good["art"].IsText());
    // Each load starts from a copy of a good record and replaces just the orders and the arrival,
    // so nothing else can cause the result.
    auto load = [&](std::string_view orders, std::string_view arrival = "\"0\"") {
        JsonObject json = good.DeepCopy();
        json.Set("rew", *JsonValue::FromJson(orders));
        json.Set("art", *JsonValue::FromJson(arrival));
        depot.Deserialize(json);
        return Boxes(depot);
    };
    auto orderOf = [&](std::string_view item, std::string_view state) {
        return Format(R"({"st":"{0}","task":[{1}],"rew":[]})", state, QuestTask(Stack(item, 2)).Serialize().ToJson());
    };
    const std::string a = orderOf("fig", "Active"), b = orderOf("nut", "Active"), done = orderOf("plum", "Complete");
    EXPECT_THAT(load(Format("[{0},{1}]", a, b)), ElementsAre("fig", "nut", "-"));
    // Five orders for three boxes: the two paid ones go first, and the one box left takes the
    // first open order.
    EXPECT_THAT(load(Format("[{0},{1},{0},{2},{2}]", a, b, done)), ElementsAre("done", "done", "fig"));
    // Entries that are no orders leave their box empty and don't shift the others. The arrival is
    // a number instead of text and too big for 64 bits, yet the time left must not be negative.
    EXPECT_THAT(load(Format(R"([7,{0},"x"])", a), "9e99"), ElementsAre("-", "fig", "-"));
    EXPECT_GE(depot.SecondsTillArrival(), 0);
}

TEST_F(Delivery, RewardsWaitForRoomAndAFriendsDepotPaysNothing) {
    Orders(1, {"plum"}, R"("item": "fig", "count": 60)");
    EntityMultiDelivery& depot = Start();
    Fill(depot);
    // There is room for 60 figs but not for 120, so the second and third reward stay in their
    // boxes.
    TakeAll(depot);
    EXPECT_EQ(Count("fig"), 60);
    EXPECT_THAT(Boxes(depot), ElementsAre("-", "done", "done"));

    Me().Save();
    VisitFriend(Player::GetLastLoadedProfile());
    // This makes room again, so a full store can't be what keeps the rewards back.
    Items().RemoveItem(ItemId("fig"), 60);
    TakeAll(Depot());
    Controller::SpeedUp(Depot());
    EXPECT_EQ(Count("fig"), 0);
}

TEST_F(Delivery, ASlotWithoutAnOrderIsPassedOver) {
    // The second list of targets replaces the first, and no table has its number. Both options are
    // on, so their code has to cope with empty boxes too.
    EntityMultiDelivery& depot =
        Start(R"("deliveryTargets": [{ "TaskId": 99 }], "useUniqueRequests": true, "firstFreeReward": true)");
    EXPECT_THAT(Boxes(depot), ElementsAre("-", "-", "-"));
    EXPECT_FALSE(TakeErrors().empty());
    Controller::GenerateRequests(depot, 7);
    EXPECT_TRUE(TookOneError("has no box 7"));
}
