/*
 * Letters of the post desk are sent, deleted, hurried and paid, also across restarts and changes
 * of the clock. Touches drive the window, while the orders, the timers and the ship are read from
 * the desk's entity. An order that is sent leaves with the ship, waits at the desk when it is
 * back, and is paid at the next tap if there is room. A deleted one is followed by an order in the
 * same slot that carries the time at which it is due. The helpers look everything up at each call,
 * which matters because a restart replaces the objects.
 */
#include "core/time/Clocks.h"
#include "engine/ui/Group.h"
#include "game_economy/desk/UIOrdersInterface.h"
#include "play/PlayTest.h"
#include "side_features/delivery/DeliveryTransportViewController.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "support/TestVideos.h"
#include "ui_widgets/messages/SoaringText.h"

namespace {

class PostDeskPlay : public PlayTest {
protected:
    // This runs before the body of each test, and so before its launch.
    PostDeskPlay() { AdMediation::Current = nullptr; }

    static EntityMultiDelivery& Desk() {
        return dynamic_cast<EntityMultiDelivery&>(*PlayerEntities::Current()->GetEntity("post_desk"));
    }
    static DeliveryTransportViewController& Ship() {
        return *Desk().GetViewComponentInChildren<DeliveryTransportViewController>();
    }
    // Slots count from 0 and cards from 1, so Card:4 is slot 3. A slot that doesn't exist throws.
    static SharedOrder OrderAt(int slot) { return Desk().Requests.at(size_t(slot)); }
    static bool IsOpen() { return FindWidget("PostDesk") != nullptr; }
    static int Selected() { return UIOrdersInterface::Instance()->Selected(); }
    static double CoinsFor(const QuestInfo& order) {
        double coins = 0;
        // Other rewards add nothing: 120 coins and 3 timber give 120.
        for (const Item& reward : order.Rewards) coins += reward.Id() == Item::CoinID() ? reward.Count() : 0;
        return coins;
    }
    // He sends the chosen order, which is back when this returns.
    SharedOrder SendOne() {
        Play("look post_desk\ntap post_desk\nwait 1");
        // The order is taken before the tap, because the selection may change once it is sent.
        const SharedOrder sent = OrderAt(Selected());
        Play("tap PostDesk/send\nwait 3");
        EXPECT_TRUE(RunUntil([] { return !Desk().IsTimerInProgress() && !Ship().IsMoving(); }, 12));
        return sent;
    }
};

TEST_F(PostDeskPlay, AnOrderIsFlownAwayAndPaidOnceAlsoAfterARestart) {
    Launch(13);
    Play("look post_desk\ntap post_desk\nwait 1");
    ASSERT_TRUE(IsOpen());
    const int slot = Selected();
    const double coins = Count("coins"), pay = CoinsFor(*OrderAt(slot));
    // The second tap comes while the ship is away. It opens no window and pays nothing, but a text
    // appears.
    Play("tap PostDesk/send\nwait 3\ntap post_desk\nwait 1");
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(SoaringText::Instance()->IsActive()) << "why nothing happens";
    EXPECT_EQ(Count("coins"), coins);
    EXPECT_TRUE(Ship().IsMoving());
    EXPECT_FALSE(PlayerEntities::Current()->GetEntity("desk_driver")->ViewObject());

    // The ship's journey ends while the game is closed, yet the pay still waits for a tap.
    LeaveFor(60);
    EXPECT_FALSE(Desk().IsWaitAnyRequests());
    EXPECT_FALSE(PlayerEntities::Current()->GetEntity("desk_driver")->ViewObject());
    // A value other than 0 is set so that the reset by the payment can be seen.
    Desk().DroppedRequests = 3;
    // Two taps a tenth of a second apart must pay once.
    Play("look post_desk\ntap post_desk\nwait 0.1\ntap post_desk\nwait 2");
    EXPECT_EQ(Count("coins"), coins + pay);
    EXPECT_EQ(Desk().DroppedRequests, 0) << "the next deletion costs the short wait again";
    EXPECT_TRUE(PlayerEntities::Current()->GetEntity("desk_driver")->ViewObject());
    ASSERT_TRUE(OrderAt(slot));
    EXPECT_FALSE(OrderAt(slot)->IsComplete());
}

TEST_F(PostDeskPlay, ItOffersWhatCanBeSentAndKeepsThePlayersChoice) {
    // The handler is a template argument and can't capture, so the counter is static and is set
    // back for each run.
    static int dealt;
    dealt = 0;
    UIOrdersInterface::OnAllItemsLoad.Add<[] { ++dealt; }>();
    Launch(13);
    const ItemData* timber = ItemDatabase::Instance()["timber"];
    // Three orders ask for 9999 timber and slot 2 for a single one, so the desk should choose slot
    // 2 by itself.
    for (int slot = 0; slot < 4; ++slot) OrderAt(slot)->Tasks = {QuestTask(timber, slot == 2 ? 1 : 9999)};
    Play("look post_desk\ntap post_desk\nwait 1");
    EXPECT_EQ(Selected(), 2);
    EXPECT_TRUE(FindWidget("PostDesk/video"));
    // Card:4 is one of the orders out of reach. It stays chosen, but the send button is dimmed and
    // the video isn't offered.
    Play("tap PostDesk/cards/Card:4\nwait 0.5");
    EXPECT_FALSE(FindWidget("PostDesk/video")) << "it can't be sent";
    EXPECT_LT(WidgetAt<Group>("PostDesk/send").Alpha(), 1);
    // The button has to follow the stock while the window is open, without another tap on the
    // card.
    Play("give timber 9999");
    EXPECT_EQ(WidgetAt<Group>("PostDesk/send").Alpha(), 1);
    EXPECT_TRUE(FindWidget("PostDesk/video"));

    MultiDeliveryController::NeedRefresh(Desk());
    RunFor(0.2);
    // The second refresh comes before the first has finished. The count is 2 at the end: one for
    // the opening and one for both refreshes together.
    MultiDeliveryController::NeedRefresh(Desk());
    RunFor(1);
    EXPECT_EQ(Selected(), 3);
    EXPECT_EQ(dealt, 2) << "the second began anew";

    Desk().Destroy();
    EXPECT_FALSE(UIOrdersInterface::Instance()->IsOpened());
}

TEST_F(PostDeskPlay, WhatHasNoRoomWaitsAndIsDoubledOnce) {
    Launch(13);
    Play("buy bundle_double_pay\nwait 0.2\ntap TestStore/buy\nwait 2");
    Tidy();
    const SharedOrder sent = SendOne();
    const ItemData* timber = ItemDatabase::Instance()["timber"];
    // The reward is replaced after the ship is back and before it is collected. The bricks then
    // take up the room, as NoCheck lets them in past the limit.
    sent->Rewards = {QuestReward(timber, 3, QuestRewardVisibility::Normal)};
    PlayerItems& items = *PlayerItems::Current();
    items.AddItem(ItemDatabase::Instance()["brick"]->id, 5000, nullptr, ProcessMethod::NoCheck);

    const double before = Count("timber");
    // Each try must leave the reward at 3. If a refused payment doubled it, it would be 6, 12 and
    // 24 after the three tries.
    for (int i = 0; i < 3; ++i) {
        Play("tap post_desk\nwait 1\ntap Dialog/close\nwait 1");
        EXPECT_EQ(Count("timber"), before);
        EXPECT_TRUE(std::ranges::count(Desk().Requests, sent));
        EXPECT_EQ(sent->Rewards.at(0).Count(), 3);
    }
    items.RemoveItem(ItemDatabase::Instance()["brick"]->id, 5000);
    Play("tap post_desk\nwait 1");
    // With room again the 3 timber are paid as 6, doubled once by the bundle.
    EXPECT_EQ(Count("timber"), before + 6);
    EXPECT_FALSE(std::ranges::count(Desk().Requests, sent));
}

TEST_F(PostDeskPlay, ADeletedLetterIsWaitedForAlsoAfterARestartOrPaidFor) {
    Launch(13);
    Play("look post_desk\ntap post_desk\nwait 1");
    const SharedOrder first = OrderAt(0);
    // Card:2 is slot 1. Once its letter is deleted the selection moves on, so a second tap that
    // counted would delete another letter.
    Play("tap PostDesk/cards/Card:2\ntap PostDesk/delete\ntap PostDesk/delete\nwait 1");
    EXPECT_EQ(OrderAt(0), first) << "A double tap deletes one letter";
    const SharedOrder next = OrderAt(1);
    const int64_t due = next->time;
    // The due time is a point on the clock, so the time left is the difference from now. Two
    // seconds are allowed for the frames in between.
    EXPECT_NEAR(double(due - Clocks::Time()), Desk().Timeout(), 2);
    EXPECT_NE(Selected(), 1) << "there is something to do meanwhile";

    const int second = Selected();
    Play("tap PostDesk/delete\nwait 1");
    const int64_t latest = OrderAt(second)->time;
    // The second deletion in a row has to wait over a minute longer than the first.
    EXPECT_GT(latest, due + 60);
    Desk().DroppedRequests = 0;  // as a ship that comes back leaves it
    LeaveFor(100);
    // Both times are the same after the restart, although the counter of deletions was set to 0.
    // They are kept with the orders and not worked out again.
    EXPECT_EQ(OrderAt(1)->time, due);
    EXPECT_EQ(OrderAt(second)->time, latest);
    Play("look post_desk\ntap post_desk\nwait 1\ntap PostDesk/cards/Card:2\nwait 1");
    // The price is read from the label, so the gems must fall by exactly what the player was
    // shown.
    const double gems = Count("gems"), price = std::stod(TextOf("PostDesk/speedUp/price/amount"));
    EXPECT_GT(price, 0);
    Play("tap PostDesk/speedUp\nwait 1");
    EXPECT_EQ(Count("gems"), gems - price);
    EXPECT_EQ(Selected(), 1);
    EXPECT_TRUE(FindWidget("PostDesk/send"));

    // What other buildings do is none of its business.
    const auto* shown = UIOrdersInterface::QuestManager();
    auto& yard = dynamic_cast<EntityMultiDelivery&>(*PlayerEntities::Current()->GetEntity("delivery_yard"));
    // An order of another building is completed while the desk's window is open, and the window
    // must go on showing the same as before.
    MultiDeliveryController::OnRequestComplete(yard, OrderAt(0));
    EXPECT_EQ(UIOrdersInterface::QuestManager(), shown);
}

TEST_F(PostDeskPlay, AClockSetBackHoldsUpNeitherThePayNorTheNextLetter) {
    Launch(13);
    Play("look post_desk\ntap post_desk\nwait 1\ntap PostDesk/cards/Card:2\ntap PostDesk/delete\nwait 1");
    const double coins = Count("coins"), pay = CoinsFor(*OrderAt(Selected()));
    Play("tap PostDesk/send\nwait 1");
    // The clock goes back by a day twice, first while the game is closed and then while it runs.
    for (bool isClosed : {true, false}) {
        if (isClosed) LeaveFor(-86'400);
        else Skip(-86'400);
        // Without a correction the ship would be a day away.
        EXPECT_LE(Desk().SecondsTillArrival(), 10);
        // The limit is 420 + 260, or 680 seconds from the new time.
        EXPECT_LE(OrderAt(1)->time, Clocks::Time() + 420 + 20 * 13);
    }
    // Twelve seconds are enough for an arrival that is at most 10 away.
    Play("look post_desk\nwait 12\ntap post_desk\nwait 2");
    EXPECT_EQ(Count("coins"), coins + pay);
}

TEST_F(PostDeskPlay, AVideoDoublesThePayAndSendsTheShip) {
    TestVideos videos(3);
    Launch(13);
    videos.Load();
    Play("look post_desk\ntap post_desk\nwait 1");
    const SharedOrder order = OrderAt(Selected());
    const double pay = CoinsFor(*order);
    Play("tap PostDesk/video");
    EXPECT_EQ(videos.PlayingTag(), "desk_order");
    // The video counts as watched to its end, and that sends the order without a tap on the send
    // button.
    videos.End(true);
    RunFor(0.5);
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(order->IsComplete());
    // The doubled pay is written into the order itself: 50 coins become 100 there.
    EXPECT_EQ(CoinsFor(*order), 2 * pay);
    ASSERT_TRUE(RunUntil([] { return Ship().IsMoving(); }, 4));
}

}
