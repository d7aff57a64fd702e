/*
 * Checks the book of quest orders: how orders are made from kinds, saved and restored, completed,
 * rejected or cancelled, and how the totals of requested items follow. The fixture authors a kind
 * with three premade orders that depend on each other or on the level, and a second kind that only
 * rewards. Orders enter through AddQuest, as a kind, as an object or from JSON, and the listener
 * notes each event with the ants requested at that moment, which shows whether it came before or
 * after the totals changed. The book saves only which premade orders are done; open ones must be
 * saved by their holder and added again.
 */
#include "core/time/Clocks.h"
#include "quests/OrdersTest.h"
#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "state/player/StartingLevel.h"

using testing::ElementsAre;
using testing::IsEmpty;

class OrderBook : public OrdersTest {
protected:
    struct Listener : Object {
        void Own(const SharedOrder&) { Hear("own"); }
        void New(Tasks&, const SharedOrder&) { Hear("new"); }
        void Complete(Tasks&, const SharedOrder&) { Hear("complete"); }
        void Reject(Tasks&, const SharedOrder&) { Hear("reject"); }
        void Update(Tasks&) { Hear("update"); }
        // With the ants that are asked for at that moment.
        void Hear(std::string_view what) { heard.push_back(Format("{0} {1}", what, Requested("ant"))); }
        Texts Take() { return std::exchange(heard, {}); }
        Texts heard;
    } listener;

    OrderBook() {
        // Authored out of order on purpose: 3 waits for 1, and 2 for level 4, so the book has to
        // choose by the conditions and not by position.
        OrderKind("chain", Requests(Group({"cod"}) + Group({"bee"})) + R"("PremadeQuests": [
            { "ID": 3, "PreviousQuests": [1], "Tasks": [ { "bee": 1 } ], "IsSkipable": false },
            { "ID": 1, "Tasks": [ { "ant": 2 } ], "Rewards": [ { "item": "nut", "Visibility": "Hidden" } ] },
            { "ID": 2, "Level": 4, "Tasks": [ { "cod": 1 } ] } ])");
        OrderKind("barren", Rewards(Group({"doe"})));
        Start();
        // Hooked up after Start, so that events from loading aren't heard.
        Tasks::OnGlobalQuestNew.Add<&Listener::New>(&listener);
        Tasks::OnGlobalQuestComplete.Add<&Listener::Complete>(&listener);
        Tasks::OnGlobalQuestReject.Add<&Listener::Reject>(&listener);
        Tasks::OnGlobalUpdate.Add<&Listener::Update>(&listener);
    }

    static int Requested(std::string_view item) { return Items().GetItemRequested(ItemId(item)); }
    static SharedOrder Next() { return Book().AddQuest(&Kind("chain")); }
    static SharedOrder Restore(std::string_view json) { return Book().AddQuest(JsonObject::FromJson(json)); }
    static SharedOrder Asking(std::string_view item, double count) {
        auto order = std::make_shared<QuestInfo>();
        order->Tasks.emplace_back(Stack(item, count));
        return order;
    }
};

// The number joins owner and ID: (5 + 1) * 65536 + 3 = 393219. A generated order has none and
// gives -1. A new premade order takes the ID after the highest, here 4.
TEST_F(OrderBook, OnlyAPremadeOrderHasAComplexID) {
    EXPECT_EQ(Kind("chain").PremadeQuests[0].ComplexID(), 393219);
    EXPECT_EQ(QuestInfo::GetOwnerID(393219), 5);
    EXPECT_EQ(QuestInfo::GetQuestID(393219), 3);
    EXPECT_EQ(Kind("chain").Generate()->ComplexID(), -1);
    EXPECT_EQ(Kind("chain").NewPremade().ID, 4);
}

TEST_F(OrderBook, AnOrderIsSavedInItsExactForm) {
    SharedOrder order = Asking("ant", 2);
    // A time that isn't ahead of the clock is left out of the save and reads back as -1. One
    // second later it is written.
    order->time = Clocks::Time();
    EXPECT_EQ(order->Serialize().ToJson(), R"({"task":[{"n":30000,"c":2.0}],"rew":[]})");
    EXPECT_EQ(Book().AddQuest(order->Serialize())->time, -1);

    order->SetOwner(&Kind("chain"));
    order->questGiver = 0;
    order->State = QuestState::Active;
    order->time += 1;
    // The null reward is dropped from the save.
    order->Rewards = {{Stack("bee", 1), QuestRewardVisibility::Mystery}, nullptr, QuestReward(ItemId("cod"), 3)};
    const std::string saved = R"({"ow":5,"g":0,"st":"Active","tm":)" + ToText(order->time) +
                              R"(,"task":[{"n":30000,"c":2.0}],)"
                              R"("rew":[{"n":30001,"c":1.0,"v":"Mystery"},{"n":30002,"c":3.0,"v":"None"}]})";
    EXPECT_EQ(order->Serialize().ToJson(), saved);
    EXPECT_EQ(Restore(saved)->Serialize().ToJson(), saved);
    EXPECT_TRUE(order->IsValid());
    EXPECT_EQ(order->GetLabel(), "Quest [-1] [ tasks: ant ] [ reward: bee, cod ]");
    EXPECT_EQ(order->ToString(), "Quest from 0\nTasks: \nant x2\nReward: \nbee x1, Mystery\ncod x3, None\n");
    // A premade order saves no tasks or rewards, as these come from its kind when it is restored.
    EXPECT_EQ(Next()->Serialize().ToJson(), R"({"id":1,"ow":5,"st":"Active"})");
}

// Saves may hold anything, so a field that can't be read gets a default instead of failing the
// load. An unknown state becomes Active.
TEST_F(OrderBook, WhateverASaveHoldsIsReadOrRefused) {
    const std::pair<const char*, bool> completes[] = {
        {R"({"st":3})", true},          {R"({"st":"Complete"})", true},
        {R"({"st":77})", false},        {R"({"id":1,"ow":5,"st":"Complete"})", true},
        {R"({"st":"Pending"})", false}, {R"({"st":[],"g":1e30,"tm":"x","task":7,"rew":[1,null,{"v":{}}]})", false},
    };
    for (auto [json, complete] : completes) {
        SharedOrder order = Restore(json);
        EXPECT_EQ(order->State, complete ? QuestState::Complete : QuestState::Active) << json;
        // A premade one that isn't among the done is only paid.
        EXPECT_EQ(std::ranges::count(Book().ActiveQuests(), order), complete && !order->IsPremade() ? 0 : 1) << json;
    }
    // A premade order needs an ID and an owner that exist. The owner 65541 is 65536 + 5 and would
    // pass for 5 if cut to 16 bits, and 2147483647 would overflow when 1 is added. A joined number
    // in place of the ID is refused too.
    for (auto json : {R"({"id":2})", R"({"id":9,"ow":5})", R"({"id":393217})", R"({"id":1,"ow":65541})",
                      R"({"id":1,"ow":2147483647})"}) {
        EXPECT_FALSE(Restore(json)) << json;
        EXPECT_TRUE(TookOneError("Premade quest not found"));
    }

    EXPECT_EQ(Restore(R"({"tm":-9000000000000000000})")->time, -1);
    EXPECT_EQ(Restore(R"({"tm":9000000000000000000})")->time, Clocks::LastSecond);
    // Counts are clamped when they enter the totals: a negative one asks for nothing, and 1e300
    // further down gives INT_MAX.
    Restore(R"({"task":[{"n":30000,"c":-1e300}]})");
    EXPECT_EQ(Requested("ant"), 0);

    // The item is read from "i" as well as from "n". An unknown item makes the order invalid, but
    // its entry is kept and saved again unchanged, so loading doesn't lose it.
    SharedOrder odd = Restore(R"({"task":[{"i":30000,"c":1e300},{"n":4242,"c":3.0}]})");
    EXPECT_TRUE(TookOneError("Unknown item with ID 4242 in task at pos 1"));
    EXPECT_FALSE(odd->IsValid());
    EXPECT_EQ(odd->Serialize().GetArray("task")[1].ToJson(), R"({"n":4242,"c":3.0})");
    EXPECT_EQ(Requested("ant"), INT_MAX);

    LoadWith({{"cq", R"({"cmp":["x",1e30,393217]})"}});
    // Entries that aren't usable numbers turn into 0 and don't disturb the valid one.
    EXPECT_THAT(Book().CompletePremades(), ElementsAre(0, 0, 393217));
}

TEST_F(OrderBook, AnOrderIsReadyWhenItsItemsAreHeldOrItIsComplete) {
    SharedOrder order = Asking("ant", 2), done = Asking("ant", 2);
    Book().QuestComplete(done);
    Give("ant", 1);
    EXPECT_FALSE(order->Ready());
    EXPECT_TRUE(done->Ready());
    // An order without tasks has nothing missing and is ready.
    EXPECT_TRUE(QuestInfo().Ready());
    Give("ant", 1);
    EXPECT_TRUE(order->Ready());
}

// An opening or closing event comes before the totals change and the update after: "new 0" and
// then "update 2", "complete 5" and then "update 3". The book's own event follows the update.
// Adding the same order twice has no effect, and completing with true raises no complete event.
TEST_F(OrderBook, EventsComeInTheirOrderAndTheTotalsFollow) {
    Book().OnQuestNew.Add<&Listener::Own>(&listener);
    SharedOrder two = Asking("ant", 2), three = Asking("ant", 3);
    for (const SharedOrder& order : {two, two, three}) Book().AddQuest(order);
    EXPECT_THAT(listener.Take(), ElementsAre("new 0", "update 2", "own 2", "new 2", "update 5", "own 5"));
    EXPECT_EQ(Book().FindQuest(Thing("ant")), two);
    EXPECT_FALSE(Book().FindQuest(Thing("bee")));

    EXPECT_TRUE(Book().QuestComplete(Book().ActiveQuests()[0]));
    EXPECT_TRUE(Book().QuestCancel(three));
    EXPECT_EQ(three->State, QuestState::None);
    EXPECT_TRUE(Book().QuestReject(three));
    EXPECT_TRUE(Book().QuestComplete(two, true));
    EXPECT_THAT(listener.Take(), ElementsAre("complete 5", "update 3", "reject 3", "update 0", "reject 0", "update 0"));
    // A rejected order counts as complete as well.
    EXPECT_TRUE(Book().QuestIsComplete(three));

    EXPECT_FALSE(Book().QuestComplete(nullptr) || Book().QuestReject(nullptr) || Book().QuestCancel(nullptr));
    EXPECT_FALSE(Book().AddQuest(TaskDatabase::Instance()[99]));
    EXPECT_TRUE(TookOneError("TaskData is null! Can't genereate a quest."));
}

TEST_F(OrderBook, PremadeOrdersComeOnceEachAndInTheirOrderThroughSaves) {
    SharedOrder first = Next();
    EXPECT_EQ(first->ID, 1);
    EXPECT_EQ(Next()->ID, -1) << "one is open, one waits for it, and one for level 4";
    first->questGiver = 2;
    const JsonObject kept = first->Serialize();

    SaveAndReload();
    // The book comes back empty, and the order returns only through the JSON kept outside, with
    // its giver from the save and its tasks from the kind.
    EXPECT_THAT(Book().ActiveQuests(), IsEmpty());
    EXPECT_EQ(Requested("ant"), 0);
    first = Book().AddQuest(kept);
    EXPECT_EQ(Book().FindQuest(1), first);
    EXPECT_EQ(first->questGiver, 2);
    EXPECT_THAT(Listed(first->Tasks), ElementsAre("2 ant"));
    EXPECT_FALSE(Book().GotPremade(&Kind("chain")));

    // A paid order asks for no more items but still blocks those that wait for it. It is written
    // among the done ones only when it is closed, here by QuestReject: 6 * 65536 + 1 = 393217.
    Book().SetPaid(first);
    const JsonObject paid = first->Serialize();
    SaveAndReload();
    first = Book().AddQuest(paid);
    EXPECT_FALSE(Book().GotPremade(&Kind("chain"))) << "its reward is still to come";
    EXPECT_EQ(Requested("ant"), 0);
    EXPECT_TRUE(Book().QuestReject(first));
    EXPECT_EQ(SavedSection("cq").ToJson(), R"({"cmp":[393217]})");

    Restart();
    SharedOrder second = Next();
    EXPECT_EQ(second->ID, 3);
    // This order is authored as not skipable, so rejecting it is refused and it stays open.
    EXPECT_FALSE(Book().QuestReject(second));
    EXPECT_EQ(second->State, QuestState::Active);
    Book().QuestComplete(second);
    Restart();
    EXPECT_FALSE(Book().GotPremade(&Kind("chain")));
    Me().SetLevel(4);
    EXPECT_EQ(Next()->ID, 2);

    // Cancelling takes the order back from the done ones, so it is offered again, even while the
    // one for level 4 is open.
    Book().QuestCancel(second);
    EXPECT_EQ(Next()->ID, 3);
    Book().ResetCompletionFlag(first->ComplexID());
    Restart();
    SharedOrder again = Book().GetPremade(&Kind("chain"));
    // The giver set on the first copy must not show up here, so an order given out is a copy of
    // the authored one.
    EXPECT_EQ(again->Serialize().ToJson(), R"({"id":1,"ow":5,"st":"None"})") << "nothing stuck to the authored one";
}

// Only levels strictly below count: the order of level 4 is done for a farm begun at 5 but not at
// 4. The two without a level aren't marked.
TEST_F(OrderBook, AFarmBegunAtALevelHasDoneThePremadeOrdersOfThoseBelow) {
    StartingLevel::OnReached(4);
    EXPECT_THAT(Book().CompletePremades(), IsEmpty());
    StartingLevel::OnReached(5);
    EXPECT_THAT(Book().CompletePremades(), ElementsAre(QuestInfo::MakeComplexID(2, 5)));
}

// Neither the items a friend's order asks for nor its completion may touch the player's own book,
// so the first premade order is still to come at home.
TEST_F(OrderBook, AFriendsOrdersAreHisOwn) {
    Tasks& his = *TasksHelpers::Tasks(&VisitFriend());
    SharedOrder order = his.AddQuest(JsonObject{{"id", 1}, {"ow", 5}});
    EXPECT_EQ(Requested("ant"), 0);
    his.QuestComplete(order);
    ReturnHome();
    EXPECT_EQ(Next()->ID, 1);
}

// Premade orders come first here too, and generated ones fill up the rest. The total still rises
// to the 2 ants of the premade order, since the generated ones ask for cod or bee.
TEST_F(OrderBook, SeveralOrdersAreAddedAtOnceWithoutEvents) {
    std::vector<SharedOrder> added = Book().AddQuests(&Kind("chain"), 4);
    ASSERT_EQ(added.size(), 4u);
    EXPECT_EQ(added, Book().ActiveQuests());
    EXPECT_EQ(added[0]->ID, 1);
    EXPECT_EQ(added[0]->State, QuestState::None);
    for (const SharedOrder& order : added) EXPECT_EQ(order->Tasks.size(), 1u);
    EXPECT_EQ(Requested("ant"), 2);
    EXPECT_THAT(listener.Take(), IsEmpty());

    // A kind without requests gives no orders, while a null kind is reported as an error too.
    EXPECT_THAT(Book().AddQuests(&Kind("barren"), 3), IsEmpty());
    EXPECT_THAT(Book().AddQuests(nullptr, 3), IsEmpty());
    EXPECT_TRUE(TookOneError("Can't genereate a quests."));
}

// The drop gets the tasks and rewards, while the order is completed in the book without a complete
// event. Its ants are no longer requested, and since it counts as done, the order that waits for
// it comes next.
TEST_F(OrderBook, TheOrderOfAnExtraDropIsClosedAtOnce) {
    ExtraDrop::Order drop, none;
    ExtraDrop::OnOrderRequested(Me(), Kind("chain").id, drop);
    ExtraDrop::OnOrderRequested(Me(), 99, none);
    EXPECT_THAT(Listed(drop.Tasks), ElementsAre("2 ant"));
    EXPECT_THAT(Listed(drop.Rewards), ElementsAre("1 nut"));
    EXPECT_THAT(none.Tasks, IsEmpty());
    EXPECT_THAT(listener.Take(), ElementsAre("new 0", "update 2"));
    EXPECT_EQ(Requested("ant"), 0);
    EXPECT_EQ(Next()->ID, 3);
}

TEST_F(OrderBook, TheTableTellsWhichKindsRewardAnItem) {
    // Counts the rewards of premade orders too, even hidden ones. Being asked for, as the ant is,
    // doesn't make a kind a producer.
    EXPECT_THAT(TaskDatabase::Instance().GetProducers(Thing("nut")), ElementsAre(&Kind("chain")));
    EXPECT_THAT(TaskDatabase::Instance().GetProducers(Thing("doe")), ElementsAre(&Kind("barren")));
    EXPECT_THAT(TaskDatabase::Instance().GetProducers(Thing("ant")), IsEmpty());
}

TEST_F(OrdersTest, APremadeOrderWaitsUntilItsQuestsHaveBegun) {
    // The wait of 99 seconds keeps the quest running between QuestBegin and MarkComplete, so that
    // begun and complete can be told apart. Both satisfy the requirement. The data has to be in
    // place before Start reads it.
    Data("tables/quests/tale.json", R"({ "id": 1, "Level": 9,
        "stages": [ { "children": [ { "tutorialActionWait": { "Seconds": 99 } } ] } ] })");
    Data("templates/sections/QuestManager.json",
         R"({ "questManager": { "isEnabled": true, "QuestGroups": [ { "Key": "story", "quests": ["tale"] } ] } })");
    OrderKind("kind", R"("PremadeQuests": [ { "ID": 0, "RequiredQuests": ["tale"] } ])");
    Start();
    QuestData* tale = QuestDatabase::Instance()["tale"];
    EXPECT_FALSE(Book().GotPremade(&Kind("kind")));
    QuestManager::Current()->QuestBegin(tale);
    EXPECT_TRUE(Book().GotPremade(&Kind("kind")));
    QuestManager::Current()->MarkComplete(tale);
    EXPECT_TRUE(Book().GotPremade(&Kind("kind")));
}

TEST_F(OrdersTest, FaultyPremadeOrdersAreReported) {
    OrderKind("faulty", R"("PremadeQuests": [ { "ID": 0, "Tasks": ["yeti"] }, { "ID": 0, "PreviousQuests": [4] } ])");
    Start();
    EXPECT_TRUE(Book().SelfTest());
    using testing::HasSubstr;
    // Matches the whole list in order: the unknown item, the repeated ID and the missing previous
    // order, and last the null task found by SelfTest. A further error would fail it.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("yeti"), HasSubstr("\"ID\" of its own"), HasSubstr("order 4"),
                                          HasSubstr("Tasks . 1. Premade quest's task in faulty is null")));
}
