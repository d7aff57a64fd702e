/*
 * Tests a board whose orders are filled with goods, and whose pay either waits as a pile for the
 * cart's return or comes at once. The fixture puts small order tables in place of the game's and
 * builds a board from the members that a test names. Handlers write a word for each event into one
 * shared list, so a test can check the order in which things happen. The later tests look at the
 * notes, the cart and the driver that the board's view shows. Restarting, loading or visiting
 * replaces the entities, so the board has to be looked up again afterwards.
 */
#include "economy/boosters/VIP.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "game_economy/board/EntityBoard.h"
#include "game_economy/board/EntityBoardView.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "quests/steps/TutorialBase.h"
#include "quests/steps/TutorialStage.h"
#include "support/MapObjectTest.h"
#include "town/vehicles/Vehicle.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Notes = std::vector<std::string>;

// An order of the board's own asks for 2 plums, one of the harbour's for 1. Each pays a pip and 15 coins.
class OrderBoard : public MapObjectTest {
protected:
    // The notes are static and outlive a test, so each one starts by clearing them. The game's
    // order tables are hidden, which leaves the three kinds defined here as the sole source of
    // orders.
    OrderBoard() {
        notes.clear();
        HideData("tables/orders");
        ItemKind("plum", "crops", R"("BasicPrice": 5)");
        ItemKind("pip");
        for (auto [id, name, plums] : {std::tuple(30000, "own", 2), {30001, "harbour", 1}}) {
            std::string orders;
            // Forty orders with the IDs 0 to 39 are more than a test uses up, so a board doesn't
            // run out of premade ones.
            for (int i = 0; i < 40; ++i)
                orders += Format(
                    R"({ "ID": {0}, "Tasks": [{ "plum": {1} }], "Rewards": [{ "item": "pip", "count": 1 }, { "item": "coins", "count": 15 }] },)",
                    i, plums);
            Data(Format("tables/orders/{0}.json", name),
                 Format(R"({ "id": {0}, "PremadeQuests": [{1}] })", id, orders));
        }
        // This kind has no premade orders and makes them from its request list. Such orders carry
        // the ID -1, which Orders shows as "fresh -1".
        Data("tables/orders/fresh.json", R"({ "id": 30002, "RequestList": { "CheckItemLevels": false,
            "SourceList": [{ "Items": [{ "Item": "plum" }] }] } })");
        carter = EntityKind("carter", R"({ "behaviour": "EntityNPC", "prefab": "characters/Citizen",
            "components": { "MAP": { "Size": [1, 1, 1] }, "ANIM": {} } })");
    }

    // With these members of its behaviour.
    EntityBoard& Start(std::string_view members, bool hasDriver = false) {
        // The members are pasted into the behaviour as they are, so they must be JSON members
        // without a closing comma. A driver of -1 stands for none.
        EntityKind("town/board", Format(R"({ "behaviour": { "is": "EntityBoard", "taskGenerator": 30000, {0} },
            "components": { "MAP": { "Size": [2, 2, 2] } },
            "prefab": { "use": "board/OrderBoard", "entityBoardView": { "driver": {1} } } })",
                                        members, hasDriver ? carter : -1));
        StartOnMap(R"({ "use": "services/Pricing" })");
        if (hasDriver) Create("carter");
        auto& board = Create<EntityBoard>("board");
        // The handlers are added after the board exists, so its first filling with orders leaves
        // no notes.
        Book().OnQuestComplete.Add<&OrderBoard::NoteBook>();
        board.OnQuestComplete.Add<&OrderBoard::NoteFilled>();
        board.OnGenerateTasks.Add<&OrderBoard::NoteNew>();
        board.OnBeforeCollectReward.Add<&OrderBoard::NoteBefore>();
        board.OnCollectReward.Add<&OrderBoard::NoteCollected>();
        ItemStorage::OnUpgradeRequested.Add<&OrderBoard::NoteUpgrade>();
        return board;
    }
    static EntityBoard& Board() { return Find<EntityBoard>("board"); }
    static Tasks& Book() { return *Tasks::Current(); }
    // Empties the list as it hands it over, so each check sees just what happened since the last
    // one.
    static Notes TakeNotes() { return std::exchange(notes, {}); }
    // One entry for each place, such as "own 2" for order 2 of the kind "own", and "-" for a place
    // without an order.
    static Notes Orders(const EntityBoard& board) {
        Notes told;
        for (const SharedOrder& order : board.Tasks)
            told.push_back(!order ? "-" : Format("{0} {1}", order->Owner()->Name(), int(order->ID)));
        return told;
    }
    static void Tap(EntityBoard& board) { MapOf(board).OnObjectSelect(); }
    static bool ComesHome(EntityBoard& board) {
        return RunUntil([&] { return board.IsAvailable(); }, 60);
    }

    int carter;

private:
    static void NoteBook(const SharedOrder&) { notes.push_back("book"); }
    // The wording records whether the cart was still there at the moment of the event. "sent, new"
    // therefore says that the cart had left before the new orders were made.
    static void NoteFilled(EntityBoard& board, const SharedOrder&) {
        notes.push_back(board.IsAvailable() ? "filled" : "filled while away");
    }
    static void NoteNew(EntityBoard& board) { notes.push_back(board.IsAvailable() ? "new" : "sent, new"); }
    static void NoteBefore() { notes.push_back("before"); }
    static void NoteCollected(bool success) { notes.push_back(success ? "paid" : "not paid"); }
    static void NoteUpgrade(ItemStorage&) { notes.push_back("upgrade"); }

    // Static because the handlers are static members, bound as template arguments without an
    // object.
    static inline Notes notes;
};

TEST_F(OrderBoard, ItsPlacesGrowAndADestinationGetsNoMoreThanItsShare) {
    EntityBoard& board =
        Start(R"("PossibleTargets": [{ "TaskId": 30001, "MaxTasks": 2 }, { "TaskId": 7, "Level": 3 }])");
    EXPECT_THAT(Orders(board), ElementsAre("harbour 1", "harbour 0")) << "filled from the last place on";
    // The levels sit on both sides of a step: at 10 there are still four places, at 11 there is a
    // fifth. After nine places a higher level adds no more.
    for (auto [level, places] : {std::pair(2, 2u), {3, 3u}, {6, 4u}, {10, 4u}, {11, 5u}, {27, 9u}, {60, 9u}}) {
        Me().SetLevel(level);
        EXPECT_EQ(board.Tasks.size(), places) << level;
    }
    std::map<int, int> givers;
    // The giver is an index into PossibleTargets, or -1 for the board itself. The harbour stops at
    // its two, and target 1, whose kind 7 has no table, holds one place: 6 + 2 + 1 = 9.
    for (const SharedOrder& order : board.Tasks) ++givers[order->questGiver];
    EXPECT_EQ(givers, (std::map<int, int>{{-1, 6}, {0, 2}, {1, 1}})) << "the board's own orders stand in for kind 7";
    EXPECT_EQ(Book().ActiveQuests().size(), 9u);
}

TEST_F(OrderBoard, PayWaitsForTheCartAndIsRaisedByTheBoosterInSinglePrecision) {
    Data("settings/VIP.json", R"({
        "Bonuses": [{ "is": "DecorBonusAbility", "name": "pay", "singleDecorPercent": 5, "maxPercent": 50 }],
        "Settings": [{ "BoosterType": "IncreaseBoardReward", "Bonuses": ["pay"] }] })");
    EntityBoard& board = Start(R"("DoPendRewards": true)");
    VIP::BoosterAddLevel(BoosterType::IncreaseBoardReward);
    Give("plum", 5);
    // The second order is filled while the cart is still away with the first. Filling doesn't need
    // the cart; collecting does.
    board.TryCompleteQuest(board.Tasks[0]);
    EXPECT_THAT(TakeNotes(), ElementsAre("book", "filled", "sent, new"));
    board.TryCompleteQuest(board.Tasks[1]);
    EXPECT_THAT(TakeNotes(), ElementsAre("book", "filled while away", "sent, new"));
    EXPECT_EQ(Count("plum"), 1);
    // Two stacks, pips and coins: the pay of both orders is merged by item. The booster so raises
    // 30 coins in one go; 15.75 rounded for each order would come to 32.
    ASSERT_EQ(board.Rewards.size(), 2u);

    Tap(board);
    EXPECT_THAT(TakeNotes(), IsEmpty());
    ASSERT_TRUE(ComesHome(board));
    // The second tap finds no pile any more and leaves no note.
    Tap(board);
    Tap(board);
    EXPECT_THAT(TakeNotes(), ElementsAre("before", "paid"));
    EXPECT_EQ(Count("coins"), 31) << "30 times 1.05 is a little less than 31.5";
    EXPECT_EQ(Count("pip"), 2);
}

TEST_F(OrderBoard, AFullStorageOffersItsUpgradeAndKeepsThePile) {
    EntityBoard& board = Start(R"("DoPendRewards": true)");
    board.PlayFirstApperance({Stack("pip", 1), Stack("coins", 5), Stack("pip", 2)});
    // The pile holds 3 pips in two stacks, and the storage ends at 100. Each stack alone would fit
    // beside 98, but 98 + 3 doesn't, so they have to be counted together. With one pip less, 97 +
    // 3 fits exactly.
    Give("pip", 98);
    Tap(board);
    EXPECT_THAT(TakeNotes(), ElementsAre("upgrade"));
    Items().RemoveItem(Stack("pip", 1));
    Tap(board);
    EXPECT_EQ(Count("pip"), 100);
    EXPECT_EQ(Count("coins"), 5);
}

TEST_F(OrderBoard, ABoardWithoutAPilePaysAtOnceOrNotAtAll) {
    EntityBoard& board = Start("");
    Give("plum", 4);
    Give("pip", 100);
    // Without a pile the pay is tried before the goods are taken. If the storage is full, the
    // order stays unfilled and the four plums are kept. When it succeeds, "paid" comes before
    // "book", the reverse of a board with a pile.
    board.TryCompleteQuest(board.Tasks[0]);
    EXPECT_THAT(TakeNotes(), ElementsAre("before", "not paid", "upgrade"));
    EXPECT_EQ(Count("plum"), 4);
    Items().RemoveItem(Stack("pip", 1));
    board.TryCompleteQuest(board.Tasks[0]);
    EXPECT_THAT(TakeNotes(), ElementsAre("before", "paid", "book", "filled", "sent, new"));
    EXPECT_EQ(Count("plum"), 2);
    EXPECT_EQ(Count("coins"), 15);
}

TEST_F(OrderBoard, WhatChangesWhileThePlayerIsAskedIsShownAlsoWhenHeDeclines) {
    static Payment::Action decline;
    static int shown;
    Payment::OnConfirmationRequested
        .Add<+[](const ItemList&, Payment::Action, Payment::Action no, const Item&) { decline = no; }>();
    EntityBoard& board = Start("");
    // There are no plums, so the player is asked first. While the question is open, updates of the
    // items are held back; declining has to let them out, here as a single one for the coins.
    board.TryCompleteQuest(board.Tasks[0]);
    shown = 0;
    Items().ItemUpdatedEventEnd.Add<+[] { ++shown; }>();
    Give("coins", 5);
    EXPECT_EQ(shown, 0);
    decline();
    EXPECT_EQ(shown, 1);
}

TEST_F(OrderBoard, ARejectedOrderBlocksItsPlaceUntilItsWaitIsOverOrPaidFor) {
    // The formula gives 61 seconds here, the same figure that is priced at the end.
    EntityBoard& board = Start(R"("questRejectWait": "60 + L")");
    SharedOrder first = board.Tasks[0], second = board.Tasks[1];
    second->IsSkipable = false;
    EXPECT_TRUE(board.TryRejectQuest(first));
    // An order that is already rejected can't be rejected again, and one that isn't skipable can't
    // be rejected at all.
    EXPECT_FALSE(board.TryRejectQuest(first) || board.TryRejectQuest(second));
    Give("plum", 2);
    board.TryCompleteQuest(first);
    EXPECT_EQ(Count("plum"), 2);
    Pass(59);
    // Now 60.5 seconds have passed, just short of 61; the next 1.5 make it 62 and bring a new
    // order.
    RunFor(1.5);
    EXPECT_EQ(board.Tasks[0], first);
    RunFor(1.5);
    EXPECT_NE(board.Tasks[0], first);
    EXPECT_EQ(board.Tasks[1], second);

    Give("gems", 50);
    first = board.Tasks[0];
    // There is no wait to shorten yet, so this must cost nothing. After the rejection below, the
    // same call takes the gems and replaces the order.
    board.SpeedUp(first);
    EXPECT_EQ(Count("gems"), 50);
    board.TryRejectQuest(first);
    board.SpeedUp(first);
    EXPECT_EQ(Count("gems"), 50 - RoundTo(GamePricing::SpeedUpPrice(61, &Kind("board"))));
    EXPECT_NE(board.Tasks[0], first);
}

// A premade order is saved without its wait, and no order is once that is over.
TEST_F(OrderBoard, AfterARestartRejectedOrdersAreReplacedAndAllElseIsAsItWas) {
    EntityBoard& board = Start(R"("taskCount": 4, "PossibleTargets": [{ "TaskId": 30002 }])");
    ASSERT_THAT(Orders(board), ElementsAre("own 2", "own 1", "own 0", "fresh -1"));
    board.Rewards = {Stack("pip", 3)};
    board.TryRejectQuest(board.Tasks[3]);
    // Thirty seconds are less than the wait. An order that was generated, not premade, is saved
    // whole and comes back still rejected.
    Restart(30);
    EXPECT_TRUE(Board().Tasks[3]->IsComplete()) << "its wait goes on";
    Board().TryRejectQuest(Board().Tasks[1]);
    // Together 70 seconds have passed for place 3, so its wait is over and a new order is there.
    // Place 1 was premade and gets the next one, own 3, right at the load.
    Restart(40);
    EXPECT_THAT(Orders(Board()), ElementsAre("own 2", "own 3", "own 0", "fresh -1"));
    for (const SharedOrder& order : Board().Tasks) EXPECT_EQ(order->State, QuestState::Active);
    EXPECT_EQ(Book().ActiveQuests().size(), 4u);
    ASSERT_EQ(Board().Rewards.size(), 1u);
    EXPECT_EQ(Board().Rewards[0].Count(), 3);
}

TEST_F(OrderBoard, AnOddRecordCostsNoMoreThanItsOddParts) {
    Start(R"("taskCount": 5)");
    JsonObject section = SavedSection("en");
    // The five entries are no object at all, a good order with an odd giver, an unknown ID, a wait
    // without a sensible end, and an unknown item with bad pay. The second must survive as order
    // 3, and each of the others still has to leave an order in its place.
    const JsonObject odd = JsonObject::FromJson(R"({
        "t": [7, { "id": 3, "ow": 30000, "st": 2, "g": 99 }, { "id": 900, "ow": 30000 }, { "st": 3, "tm": 1e300 },
              { "st": 2, "task": [{ "n": 123456, "c": 1 }, 5], "rew": "x" }],
        "rew": ["x", { "n": 123456, "c": 2 }, { "n": -7, "c": 1 }] })");
    for (const JsonValue& record : section.GetArray("e"))
        for (std::string_view key : {"t", "rew"}) record.AsObject().Set(key, odd[key]);
    LoadEntities(section.ToJson());
    EXPECT_FALSE(TakeErrors().empty());
    const std::vector<SharedOrder>& orders = Board().Tasks;
    ASSERT_EQ(orders.size(), 5u);
    EXPECT_EQ(std::ranges::count(orders, nullptr), 0);
    EXPECT_EQ(orders[1]->ID, 3);
    EXPECT_LE(Board().SecondsLeft(*orders[3]), 60) << "no longer than a wait can be";
}

TEST_F(OrderBoard, AVisitorNeitherCollectsNorFills) {
    EntityBoard& own = Start(R"("DoPendRewards": true)");
    own.Rewards = {Stack("coins", 5)};
    Give("plum", 10);
    Me().Save();
    // The friend's profile is the player's own save, so the board there has the same five coins
    // waiting. The visitor also has plums enough, which leaves the visit as the reason why nothing
    // happens.
    VisitFriend(Player::GetLastLoadedProfile());
    EntityBoard& board = Board();
    ASSERT_TRUE(board.GotRewards());
    EXPECT_FALSE(board.Clicked(false));
    board.TryCompleteQuest(board.Tasks[0]);
    EXPECT_FALSE(board.TryRejectQuest(board.Tasks[0]));
    EXPECT_EQ(board.Rewards.size(), 1u);
    EXPECT_EQ(Count("plum"), 10);
}

// Its view

TEST_F(OrderBoard, ANoteShowsWhetherItsOrderCanBeFilled) {
    EntityBoard& board = Start("");
    // Notes count from 1, so note 1 belongs to Tasks[0]. The text is empty if the note isn't
    // shown, as for number 3 on a board with two places.
    auto note = [&](int number) {
        SceneObject& picture = *board.ViewGameObject()->FindChild(Format("body/picture/note{0}", number));
        return picture.IsActive() ? picture.GetComponent<SpriteRenderer>()->GetSprite()->Name() : "";
    };
    EXPECT_EQ(note(1), "board_note");
    EXPECT_EQ(note(3), "");
    Give("plum", 2);
    EXPECT_EQ(note(1), "board_note_ready");
    board.TryRejectQuest(board.Tasks[0]);
    EXPECT_EQ(note(1), "board_note");
    // Both orders ask for 2 plums and both notes are judged against the whole stock, so the second
    // stays ready even though 2 plums can fill just one of them.
    EXPECT_EQ(note(2), "board_note_ready");
    auto& view = *board.GetViewComponent<EntityBoardView>();
    EXPECT_EQ(AllocationsIn([&] { view.Refresh(); }), 0u);
}

TEST_F(OrderBoard, TheDriverLeavesWithTheGoodsAndIsBackOnceTheirPayIsCollected) {
    // A pointer, because the board is another object after the reload below.
    EntityBoard* board = &Start(R"("DoPendRewards": true)", true);
    auto isSeen = [] { return Find("carter").ViewObject() != nullptr; };
    auto state = [&](std::string_view name) {
        return board->ViewGameObject()
            ->FindChild("body/picture")
            ->GetComponent<Animator>()
            ->CurrentState()
            .IsName(name);
    };
    EXPECT_TRUE(isSeen());
    Give("plum", 2);
    board->TryCompleteQuest(board->Tasks[0]);
    EXPECT_FALSE(isSeen());
    ASSERT_TRUE(ComesHome(*board));
    // The cart is back, but the driver stays hidden as long as the pay hasn't been collected, also
    // across a reload.
    RunFor(0.5);
    EXPECT_TRUE(state("stay_produkt"));
    EXPECT_FALSE(isSeen());
    SaveAndReload();
    board = &Board();
    RunFor(1);
    EXPECT_FALSE(isSeen()) << "pay still waits";

    Tap(*board);
    RunFor(0.25);
    EXPECT_TRUE(state("stay_give"));
    // This is 1.7 seconds after the tap, and the driver is still away; at 1.9 he stands beside the
    // board. The cart's giving comes first, then he appears.
    RunFor(1.45);
    EXPECT_FALSE(isSeen());
    RunFor(0.2);
    ASSERT_TRUE(isSeen());
    EXPECT_TRUE(SamePosition(Find("carter").Position(), board->Position() + Vector3(0, 0, 4)));
}

TEST_F(OrderBoard, WherePayComesAtOnceADriverWhomItMadeIsBackWithTheCartAndNotBefore) {
    EntityBoard& board = Start("", true);
    // The driver placed by the fixture is replaced by one that the view makes itself, which must
    // follow the same rule.
    Find("carter").Destroy();
    board.GetViewComponent<EntityBoardView>()->CreateDriver();
    ASSERT_TRUE(Find("carter").ViewObject());
    Give("plum", 2);
    board.TryCompleteQuest(board.Tasks[0]);
    RunFor(2);
    // Even a direct request for his view gives nothing while the cart is away. With no pile to
    // collect, its return alone brings him back.
    EXPECT_FALSE(Find("carter").ViewObjectCreate());
    ASSERT_TRUE(ComesHome(board));
    EXPECT_TRUE(Find("carter").ViewObject());
}

TEST_F(OrderBoard, AVideosSceneIsPlayedByTheDriverIfThereIsOne) {
    EntityBoard& board = Start("", true);
    int done = 0;
    board.PlayAdsEffect(Callback<>([&] { ++done; }));
    // With a driver the callback comes between 2.4 and 2.6 seconds after the start. Without one it
    // is called before PlayAdsEffect returns, hence no frames before the last check.
    RunFor(2.4);
    EXPECT_EQ(done, 0);
    RunFor(0.2);
    EXPECT_EQ(done, 1);
    Find("carter").Destroy();
    board.PlayAdsEffect(Callback<>([&] { ++done; }));
    EXPECT_EQ(done, 2);
}

TEST_F(OrderBoard, AScriptWaitsUntilThereIsPayToCollect) {
    EntityBoard& board = Start(R"("DoPendRewards": true)");
    auto& script = Build<TutorialBase>(R"({ "tutorialBase": {}, "children": [ { "tutorialActionPause": {} },
        { "tutorialConditionOrderReady": {} } ] })");
    auto begin = [&] {
        script.Begin();
        // The target is set while the pause stage holds the script, so that the condition finds
        // the board when the completed pause makes way for it.
        script.Targets() = {&board};
        script.CurrentStage()->Complete();
    };
    begin();
    Give("plum", 2);
    board.TryCompleteQuest(board.Tasks[0]);
    // Filling the order isn't enough: the condition is met once the cart is home and the pay can
    // be taken.
    EXPECT_TRUE(script.IsPlaying());
    ASSERT_TRUE(ComesHome(board));
    EXPECT_FALSE(script.IsPlaying());
    begin();
    EXPECT_FALSE(script.IsPlaying()) << "it waits already";
}

}
