/*
 * Checks customers who walk in with an order, wait at the counter and leave again, and the spawner
 * that decides who may come. Coming in costs a token from a limited pool that refills with time
 * and levels, and no more than two customers are active at once. The fixture describes three
 * customers, and Start builds the gate, the counter and a path for each one named. Time moves in
 * two ways: RunFor plays it frame by frame, while Skip only moves the clock, so a short RunFor has
 * to follow before anything reacts.
 */
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "game_economy/customers/CustomerSpawner.h"
#include "game_economy/customers/EntityCustomer.h"
#include "presentation/effects/AudioController.h"
#include "support/TownsfolkTest.h"
#include "town/units/UnitAppearance.h"
#include "town/units/UnitPathPosition.h"

namespace {

using enum EntityState;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// "bob", "amy" and "cid" come from x = 12 to a counter of three places around x = 0. Nobody else is about.
class Customers : public TownsfolkTest {
protected:
    Customers() {
        for (std::string_view name : {"bob", "amy", "cid"}) Customer(name, R"("generator": 30000)");
        AudioController::OnAudioRequested2D.Add<&Customers::HearSound>();
        // The counter is static because the sound handler is, so it would otherwise carry over
        // from the test before.
        rings = 0;
    }

    void Customer(std::string_view name, std::string_view members) {
        EntityKind(name, Format(R"({ "behaviour": { "is": "EntityCustomer", {0} }, "components": { "ANIM": {},
            "MAP": { "Size": [1, 1, 1] } }, "prefab": { "use": "characters/Citizen", "townUnit": { "Speed": 3 } } })",
                                members));
    }

    // Only those named get a path from the gate. With an empty list nobody can come in, so the
    // pool changes only by time, levels and the test itself. The counter is one path from left
    // over middle to right, shared by all.
    void Start(std::vector<std::string> names = {"bob", "amy", "cid"}) {
        std::string paths;
        for (const std::string& name : names)
            paths +=
                Format(R"({ "Unit": "{0}", "Path": { "WalkPath": [{ "Start": "#gate", "End": "#gate" }] } },)", name);
        StartTown(Format(R"({ "parts": [{ "is": "CustomerSpawner", "Pathes": [{0}], "PlayerBase": { "WalkPath": [
                { "Start": "#left", "End": "#middle" }, { "Start": "#middle", "End": "#right" }] } }],
            "children": [ { "name": "left", "position": [-2, 0, 0], "unitPathPosition": {} },
                { "name": "middle", "unitPathPosition": {} },
                { "name": "right", "position": [2, 0, 0], "unitPathPosition": {} },
                { "name": "gate", "position": [12, 0, 0], "unitPathPosition": {} } ] })",
                         paths));
    }

    static EntityCustomer& Who(std::string_view name) { return Find<EntityCustomer>(name); }
    static int Tokens() { return CustomerSpawner::CurrentQuestPool(); }
    // Makes sense only while the pool is short of a token. With a full pool the update time is -1
    // and the result is far below zero.
    static int64_t SecondsToToken() { return CustomerSpawner::QuestPoolUpdateTime() - Clocks::Time(); }
    // Includes those who are still walking in, as they hold their place from the moment they set
    // out. The list is a copy, so it stays valid while customers leave.
    static std::vector<EntityCustomer*> AtCounter() {
        std::vector<EntityCustomer*> found;
        for (EntityBase* entity : CustomerSpawner::ActivePool) found.push_back(dynamic_cast<EntityCustomer*>(entity));
        return found;
    }
    // Also true at once if nobody is active, so tests check the number at the counter separately.
    static bool AllArrive() {
        return RunUntil([] {
            return std::ranges::all_of(AtCounter(), [](auto* customer) { return customer->IsWaitingForQuest(); });
        });
    }
    // A customer who is away may have no unit, which counts as not playing.
    static bool Plays(const EntityCustomer& customer, std::string_view state) {
        return customer.GetUnit() && customer.GetUnit()->Appearance()->Animator->CurrentState().IsName(state);
    }

    static inline int rings = 0;

private:
    static void HearSound(std::string_view sound, float) { rings += sound == "bell"; }
};

TEST_F(Customers, HeWalksInRingsAndOnceServedIsHappyAndStaysAwayForAWhile) {
    Start({"bob"});
    ASSERT_TRUE(AllArrive());
    EntityCustomer& bob = Who("bob");
    ASSERT_TRUE(RunUntil([&] { return BubbleOver(bob); }));
    // One of three tokens went when he set out.
    EXPECT_EQ(Tokens(), 2);

    EXPECT_TRUE(bob.TryCompleteQuest());
    EXPECT_EQ(Count("pip"), 7);
    EXPECT_EQ(bob.CurrentEntityState(), MOVE_OUT);
    EXPECT_FALSE(MapOf(bob).IsClickable());
    EXPECT_TRUE(RunUntil([&] { return Plays(bob, "Happy"); }, 0.2));
    ASSERT_TRUE(RunUntil([&] { return !bob.ViewObject(); }, 15));
    EXPECT_EQ(bob.CurrentEntityState(), AWAY);
    EXPECT_LT(Distance(bob, {12, 0, 0}), 1);

    const auto left = double(bob.NextTime() - Clocks::Time());
    // Stops 1.5 seconds before he is due and then goes 1 second past it, so he is caught just
    // after setting out.
    RunFor(left - 1.5);
    EXPECT_EQ(bob.CurrentEntityState(), AWAY);
    RunFor(2.5);
    ASSERT_EQ(bob.CurrentEntityState(), MOVE_IN);
    // At a speed of 3 he has covered about 3 of the 12 units since then, so he must have started
    // from the gate again.
    EXPECT_GT(Distance(bob, {}), 7);
    EXPECT_FALSE(MapOf(bob).IsClickable());
    // Cleared so that only this second arrival is counted: it rings exactly once.
    rings = 0;
    ASSERT_TRUE(AllArrive());
    EXPECT_EQ(rings, 1);
    EXPECT_TRUE(MapOf(bob).IsClickable());
    EXPECT_EQ(Tokens(), 1);
}

TEST_F(Customers, NoMoreThanTwoComeAndTheNextWhenOneLeaves) {
    Start();
    ASSERT_TRUE(AllArrive());
    EXPECT_EQ(AtCounter().size(), 2u);
    EXPECT_EQ(Tokens(), 1);
    EXPECT_EQ(Book().ActiveQuests().size(), 2u);
    EntityCustomer *served = AtCounter()[0], *other = AtCounter()[1];
    EXPECT_GT(Distance(*served, other->Position()), 0.5);
    // The order is kept to show that the neighbour's leaving doesn't touch it.
    SharedOrder kept = other->Quest();

    // The third customer is called in within this very call and takes the last token, so the
    // counter is full again before a frame has passed.
    served->TryRejectQuest();
    ASSERT_EQ(AtCounter().size(), 2u);
    EXPECT_FALSE(CustomerSpawner::IsActive(*served));
    ASSERT_TRUE(AllArrive());
    EXPECT_EQ(other->Quest(), kept);
    EXPECT_EQ(Tokens(), 0);

    // Without a token a free place stays free until the next one comes.
    other->TryRejectQuest();
    EXPECT_EQ(AtCounter().size(), 1u);
    // Enough for somebody to be willing to come again, but the next token is still on its way.
    // Once it comes it is spent at once, which is why the pool reads 0 at the end.
    Skip(90);
    RunFor(2);
    EXPECT_EQ(AtCounter().size(), 1u);
    Skip(double(SecondsToToken()));
    RunFor(2);
    EXPECT_EQ(AtCounter().size(), 2u);
    EXPECT_EQ(Tokens(), 0);
}

TEST_F(Customers, WhoStandsAtTheCounterIsNotCalledInAgain) {
    Start();
    ASSERT_TRUE(AllArrive());
    rings = 0;
    // Called by hand with an unchanged count. Those who have arrived must neither set out again
    // nor ring.
    CustomerSpawner::OnQuestPoolChanged(Tokens());
    for (const EntityCustomer* customer : AtCounter()) EXPECT_TRUE(customer->IsWaitingForQuest());
    EXPECT_EQ(rings, 0);
}

TEST_F(Customers, AClockSetBackKeepsNobodyAway) {
    Start();
    ASSERT_TRUE(AllArrive());
    CustomerSpawner::SetCurrentQuestPool(0);
    // Rejecting changes the active pool during the loop, so it runs over a copy.
    for (EntityCustomer* customer : std::vector(AtCounter())) customer->TryRejectQuest();
    ASSERT_THAT(AtCounter(), testing::IsEmpty());
    // A day back on the clock would put every stored time a day further off. Both the wait for a
    // token and the customers' own waits have to be cut to their normal length.
    Skip(-86'400);
    RunFor(2);
    EXPECT_LE(SecondsToToken(), 300);
    Skip(300);
    RunFor(2);
    EXPECT_EQ(AtCounter().size(), 1u);
}

TEST_F(Customers, ARestartKeepsTheOrdersAtTheCounterAndSpendsNoToken) {
    Start();
    ASSERT_TRUE(AllArrive());
    std::map<std::string, int> orders;
    for (EntityCustomer* customer : AtCounter()) orders[customer->Name()] = customer->Quest()->ID;
    EXPECT_EQ(Tokens(), 1);
    // The record counts the tokens of those at the counter as unspent: 1 left + 2 in use = 3.
    // After a restart these two are put back with their orders and pay nothing, so the pool shows
    // 3.
    EXPECT_EQ(SavedSection("cdt")["cswn"]["c"].As<int>(), 3);

    Restart();
    EXPECT_EQ(Tokens(), 3);
    ASSERT_EQ(AtCounter().size(), 2u);
    for (EntityCustomer* customer : AtCounter()) {
        EXPECT_TRUE(customer->IsWaitingForQuest()) << "he is placed there, and doesn't walk in";
        EXPECT_LT(std::abs(customer->Position().x), 3);
        EXPECT_EQ(customer->Quest()->ID, orders[customer->Name()]);
    }
    // Loading must not create a second set of customers next to the saved ones.
    EXPECT_EQ(Entities().GetEntities<EntityCustomer>().size(), 3u);
}

TEST_F(Customers, TokensGrowWithTheLevelAndComeBackWithTimeAndLevels) {
    Start({});
    EXPECT_EQ(Tokens(), 3);
    // A full pool waits for nothing, which is marked by -1.
    EXPECT_EQ(CustomerSpawner::QuestPoolUpdateTime(), -1);
    CustomerSpawner::SetCurrentQuestPool(0);
    EXPECT_EQ(SecondsToToken(), 300);
    // Reaching a level gives one token at once and cuts the running wait from 300 seconds to 60.
    Me().SetLevel(2);
    EXPECT_EQ(Tokens(), 1);
    EXPECT_EQ(SecondsToToken(), 60);
    Skip(60);
    RunFor(2);
    EXPECT_EQ(Tokens(), 2);
    // The pool grows at level 10 and again at level 20; at 9 it still has the size it began with.
    for (auto [level, size] : {std::pair(9, 3), {10, 4}, {20, 5}}) {
        Me().SetLevel(level);
        EXPECT_EQ(CustomerSpawner::QuestPoolSize(), size);
    }
}

TEST_F(Customers, OneTokenComesForAnyTimeInTheBackgroundAndWhileTheGameWasClosedAllThatWereDue) {
    Start({});
    CustomerSpawner::SetCurrentQuestPool(0);
    // Two periods of 300 seconds have passed, but the running game grants one token and starts a
    // new full period from now.
    Skip(650);
    RunFor(2);
    EXPECT_EQ(Tokens(), 1);
    EXPECT_NEAR(SecondsToToken(), 300, 2);

    CustomerSpawner::SetCurrentQuestPool(0);
    const int64_t due = CustomerSpawner::QuestPoolUpdateTime();
    // A closed game is made up for in full. With the first token due after 300 seconds, 650 cover
    // those at 300 and 600, and the next follows at 900, which is 600 after the first.
    Restart(650);
    EXPECT_EQ(Tokens(), 2);
    EXPECT_EQ(CustomerSpawner::QuestPoolUpdateTime(), due + 600);

    // He comes back from the background, and ends the game before the token that is due has come.
    CustomerSpawner::SetCurrentQuestPool(0);
    RunFor(0.5);
    // No frame runs after this, so the running game never sees the 650 seconds. The restart adds
    // 100, and 750 seconds again make two tokens.
    Skip(650);
    Restart(100);
    EXPECT_EQ(Tokens(), 2);
}

TEST_F(Customers, OddRecordsNeitherHangNorEmptyTheTown) {
    Start({"bob"});
    // Counts are held between nothing and a full pool, and a record that is no object gives a full
    // one. A time in the far future is cut to one period, so the pool starts empty but doesn't
    // stay so.
    for (auto [record, tokens] : {std::pair(R"({ "c": -2000000000, "t": 1 })", 3),
                                  {R"({ "c": 1e300, "t": 1e300 })", 3},
                                  {R"({ "c": 0, "t": 9000000000000 })", 0},
                                  {R"("x")", 3}}) {
        LoadWith({{"cdt", Format(R"({ "cswn": {0} })", record)}, {"en", "{}"}});
        // Somebody may have come in right after the load, so the active ones are added to the
        // tokens left.
        EXPECT_EQ(Tokens() + int(AtCounter().size()), tokens) << record;
        EXPECT_LE(SecondsToToken(), 300);
    }
    const int kind = Kind("bob").id;
    for (std::string_view odd : {R"("qst": { "id": 99, "ow": 30000 })", R"("qst": { "task": [], "rew": [] })",
                                 R"("qst": 5, "nxt": "x")", R"("nxt": 9000000000000, "st": 9)"}) {
        // The second record is of the same kind as the odd one. Just one of the two may remain,
        // and he must still be able to come.
        LoadEntities(Format(R"({ "e": [{ "eId": 4, "sId": {0}, {1} }, { "eId": 6, "sId": {0} }] })", kind, odd));
        TakeErrors();
        EXPECT_EQ(Entities().CountOf(&Kind("bob")), 1) << odd;
        // Covers the longest time he may stay away, even where the record asks for far more.
        Skip(80);
        EXPECT_TRUE(RunUntil([] { return Who("bob").IsWaitingForQuest(); }, 20)) << odd;
    }
}

TEST_F(Customers, AFriendsFarmHasItsOwnAndLeavesTheOwnPoolAlone) {
    Start();
    ASSERT_TRUE(AllArrive());
    const int tokens = Tokens();
    Player& host = VisitFriend();
    EXPECT_EQ(PlayerEntities::Get(&host)->GetEntities<EntityCustomer>().size(), 3u);
    EXPECT_EQ(PlayerEntities::Current()->GetEntities<EntityCustomer>().size(), 3u);
    ASSERT_TRUE(AllArrive());
    for (EntityCustomer* customer : AtCounter()) EXPECT_EQ(customer->GetPlayer(), &host);
    ReturnHome();
    // The two at the home counter are placed there again without paying, so their tokens are back
    // in the pool. The visit itself neither takes nor gives any.
    EXPECT_EQ(Tokens(), tokens + 2) << "as after a plain reload";
    EXPECT_EQ(AtCounter().size(), 2u);
    EXPECT_EQ(Entities().GetEntities<EntityCustomer>().size(), 3u);
}

TEST_F(Customers, LocksOpenWithTheirLevelAndNobodyComesBefore) {
    // Each customer has a different lock: one may not come before level 2, one isn't even shown
    // before level 3, and one without a usable order opens at level 4.
    Customer("bob", R"("generator": 30000, "QuestRequired": { "RequiredLevel": 2 })");
    Customer("amy", R"("generator": 30000, "AwayInvisible": false, "ShowRequired": { "RequiredLevel": 3 })");
    Customer("cid", R"("generator": -1, "QuestRequired": { "RequiredLevel": 4 })");
    Start();
    RunFor(3);
    EXPECT_THAT(AtCounter(), IsEmpty());
    EXPECT_FALSE(Who("bob").ViewObject() || Who("amy").ViewObject());
    Me().SetLevel(2);
    EXPECT_EQ(Who("bob").CurrentEntityState(), MOVE_IN);
    // The level lets him in within the same call, so he still stands near the gate.
    EXPECT_GT(Distance(Who("bob"), {}), 9);
    Me().SetLevel(3);
    EXPECT_TRUE(Who("amy").ViewObject());
    ASSERT_TRUE(AllArrive());
    EXPECT_EQ(AtCounter().size(), 2u);

    // She strolls about in between.
    Who("amy").TryRejectQuest();
    ASSERT_TRUE(RunUntil([] { return Who("amy").CurrentEntityState() == AWAY; }, 20));
    EXPECT_TRUE(Who("amy").ViewObject());
    // Her time away runs out with no token to be had. She must then wait for the pool to change
    // instead of asking again and again, and the single token below brings her in at once.
    CustomerSpawner::SetCurrentQuestPool(0);
    Skip(80);
    RunFor(1);
    EXPECT_EQ(Who("amy").CurrentEntityState(), AWAY);
    EXPECT_FALSE(Delay::IsQueued(&Who("amy"))) << "she would ask in every other frame";
    CustomerSpawner::SetCurrentQuestPool(1);
    EXPECT_EQ(Who("amy").CurrentEntityState(), MOVE_IN);

    // Somebody without an order kind stands there without an order.
    Who("bob").TryRejectQuest();
    CustomerSpawner::SetCurrentQuestPool(2);
    Me().SetLevel(4);
    ASSERT_TRUE(RunUntil([] { return Who("cid").CurrentEntityState() == QUEST; }, 20));
    EXPECT_FALSE(Who("cid").Quest() || Who("cid").IsWaitingForQuest());
    // Takes the errors about the missing order, which are expected here.
    EXPECT_FALSE(TakeErrors().empty());
}

TEST_F(Customers, AScriptHoldsHimStillAndGivesHimAnOrderThatCostsNoToken) {
    Start({"bob"});
    ASSERT_TRUE(AllArrive());
    EntityCustomer& bob = Who("bob");
    SharedOrder former = bob.Quest();
    // Stopping him by script also withdraws his order from the book.
    bob.StateChange(IDLE);
    EXPECT_FALSE(bob.GetUnit()->IsMoving());
    EXPECT_THAT(Book().ActiveQuests(), IsEmpty());

    CustomerSpawner::SetCurrentQuestPool(0);
    // With no order passed in, a new one is made for him. He waits with it in a state of his own,
    // where he stands still.
    bob.GiveQuest(nullptr);
    EXPECT_EQ(bob.CurrentEntityState(), ATTACK);
    EXPECT_TRUE(bob.IsWaitingForQuest());
    EXPECT_NE(bob.Quest(), former);
    // The pool was set to 0 just before, so it has not paid for this order.
    EXPECT_EQ(Tokens(), 1);
    RunFor(5);
    EXPECT_TRUE(BubbleOver(bob));
    EXPECT_FALSE(bob.GetUnit()->IsMoving());

    EXPECT_TRUE(bob.TryCompleteQuest());
    // Served in this state, he goes back to standing idle instead of walking out, and holds no
    // place at the counter.
    EXPECT_EQ(bob.CurrentEntityState(), IDLE);
    EXPECT_THAT(AtCounter(), IsEmpty());
}

}
