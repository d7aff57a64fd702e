/*
 * Checks the script condition that waits until the order of a building's board reaches a given
 * state. SetOrder puts the desk's order and its ship's arrival into a starting state, Await starts
 * a script that has just the condition and tells whether it held at once, and the test then makes
 * things happen at one building or the other. The condition may pass for the building it watches
 * but not for its neighbour. The last test covers states already reached and targets that have no
 * board or no ship.
 */
#include "ScriptTest.h"
#include "core/time/Clocks.h"
#include "game_economy/desk/DeskOrderViewController.h"
#include "game_steps/orders/TutorialConditionBoardCollected.h"
#include "side_features/delivery/DeliveryTransportViewController.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"

namespace {

using Controller = MultiDeliveryController;

// Two buildings with an order for 2 plums each; only one of them has a ship.
class DeliverySteps : public ScriptTest {
protected:
    void SetUp() override {
        ItemKind("plum");
        // The TaskId of both buildings refers to this id, so the two have to change together.
        Data("tables/orders/plums.json", R"({ "id": 30001, "PremadeQuests": [
            { "ID": 1, "Tasks": [{ "plum": 2 }] }, { "ID": 2, "Tasks": [{ "plum": 2 }] }] })");
        const std::string behaviour = R"("behaviour": { "is": "EntityMultiDelivery", "boxCount": "1", "timeout": ["60"],
            "deliveryTargets": [{ "TaskId": 30001 }] })";
        // The empty prefab gives the yard no ship and no desk view. The ship's return does nothing
        // there, and waiting for it is an error.
        EntityKind("yard", "{ \"prefab\": {}, " + behaviour + " }");
        EntityKind("desk", R"({ "prefab": {
            "deskOrderViewController": { "vehicle": "#ship" },
            "children": [{ "name": "way", "parts": ["VehiclePath"] },
                { "name": "ship", "modeSwitcher": { "ModeObjects": [{}, {}, {}] }, "parts": ["AnimatorEventReciever",
                    "VehicleViewController", { "is": "DeliveryTransportViewController", "_cargoSwitcher": "#ship",
                    "eventReciever": "#ship", "_vehicle": "#ship", "pathOut": "#way", "pathIn": "#way" }] }]
            }, )" + behaviour + " }");
        ScriptTest::SetUp();
        yard = &Create<EntityMultiDelivery>("yard", {9, 0, 9});
        desk = &Create<EntityMultiDelivery>("desk", {-9, 0, 9});
    }

    // Whether it is over already.
    bool Await(std::string_view state, const TargetList& targets) {
        // A condition that holds from the start lets the script through within this call;
        // otherwise the script stays there, waiting for what the test does next.
        Try({Condition("BoardCollected", Format(R"("State": "{0}")", state))}, targets);
        return IsThrough();
    }
    static void Gain(double plums) { Items().AddItem(ItemId("plum"), plums, nullptr, ProcessMethod::NoCheck); }
    void SetOrder(QuestState state, int64_t arrival) {
        desk->Requests[0]->State = state;
        desk->arriveTime = arrival;
    }

    Ref<EntityMultiDelivery> yard, desk;
};

TEST_F(DeliverySteps, EachStateIsWaitedForAtThatBuildingAlone) {
    const int64_t now = Clocks::Time();
    // The desk's order is passed along for the yard as well, so the two calls differ in nothing
    // but the building, and the condition has to look at that.
    const SharedOrder order = desk->Requests.at(0);
    struct Case {
        std::string_view state;
        std::function<void(EntityMultiDelivery&)> happens;
        QuestState before = QuestState::Active;
        int64_t arrival = EntityMultiDelivery::NoTimer;
    };
    auto filled = [&](EntityMultiDelivery& at) { Controller::OnRequestComplete(at, order); };
    auto collected = [&](EntityMultiDelivery& at) { Controller::OnRewardGet(at, order); };
    auto isBack = [&](EntityMultiDelivery& at) {
        if (auto* ship = at.GetViewComponentInChildren<DeliveryTransportViewController>()) ship->OnReturn();
    };
    // For "OrderReady" the building plays no part: the first call brings 1 plum of the 2 needed,
    // the second the other one. For "GotReward" the arrival lies 60 ahead, so the state isn't
    // reached until the transport is reported in the park.
    const Case cases[] = {
        {"OrderReady", [](EntityMultiDelivery&) { Gain(1); }},
        {"GotReward", Controller::TransportInPark, QuestState::Complete, now + 60},
        {"RewardCollected", collected, QuestState::Complete},
        {"QuestDone", filled},
        {"OnDelivery", isBack},
        {"IsWait", collected, QuestState::Complete},
        {"IsRun", filled},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.state);
        SetOrder(each.before, each.arrival);
        // The hut has no board and is passed over. The desk comes before the yard, so it is the
        // one watched, and what happens at the yard must not end the waiting.
        EXPECT_FALSE(Await(each.state, {a, desk, yard}));
        each.happens(*yard);
        EXPECT_FALSE(IsThrough());
        each.happens(*desk);
        EXPECT_TRUE(IsThrough());
    }
    // A condition made without a state waits for "OnDelivery".
    EXPECT_EQ(TutorialConditionBoardCollected().GetName(), "Board Check States: OnDelivery");
}

TEST_F(DeliverySteps, AStateMayHaveBeenReachedAndABuildingMayBeMissing) {
    Gain(2);
    // With 2 plums in store and an arrival one second ago, the five states below hold at once.
    SetOrder(QuestState::Active, Clocks::Time() - 1);
    for (std::string_view state : {"OrderReady", "GotReward", "RewardCollected", "IsWait", "IsRun"})
        EXPECT_TRUE(Await(state, {desk})) << state;
    // Unlike those, this state can't be read from the order as it stands; the script waits for the
    // order to be completed.
    EXPECT_FALSE(Await("QuestDone", {desk}));
    // Without a board the condition reports an error and holds the script back instead of letting
    // it pass.
    EXPECT_FALSE(Await("IsRun", {a}));
    EXPECT_TRUE(TookOneError("Board not found"));
    EXPECT_FALSE(Await("OnDelivery", {yard}));
    EXPECT_TRUE(TookOneError("has no desk view"));
}

}
