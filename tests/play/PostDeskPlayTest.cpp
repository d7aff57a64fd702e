#include "core/time/Clocks.h"
#include "economy/boosters/VIP.h"
#include "game_economy/desk/DeskOrderViewController.h"
#include "game_economy/desk/UIOrdersInterface.h"
#include "play/PlayTest.h"
#include "services/ads/AdMediation.h"
#include "side_features/delivery/DeliveryTransportViewController.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/messages/SoaringText.h"

namespace {

class PostDeskPlay : public PlayTest {
protected:
    PostDeskPlay() { AdMediation::Current = nullptr; }

    static EntityMultiDelivery& Desk() {
        return dynamic_cast<EntityMultiDelivery&>(*PlayerEntities::Current()->GetEntity("post_desk"));
    }
    static DeliveryTransportViewController& Ship() {
        return *Desk().GetViewComponentInChildren<DeliveryTransportViewController>();
    }
    static bool IsOpen() { return FindWidget("PostDesk") != nullptr; }
    static bool IsBack() { return !Desk().IsTimerInProgress() && !Ship().IsMoving(); }
    static double CoinsFor(const QuestInfo& order) {
        double coins = 0;
        for (const Item& reward : order.Rewards) coins += reward.Id() == Item::CoinID() ? reward.Count() : 0;
        return coins;
    }
};

TEST_F(PostDeskPlay, AnOrderIsFlownAwayAndPaidOnceAlsoAfterARestart) {
    Launch(13);
    Play("look post_desk\ntap post_desk\nwait 1");
    ASSERT_TRUE(IsOpen());
    const int slot = UIOrdersInterface::Instance()->Selected();
    const SharedOrder sent = Desk().Requests[size_t(slot)];
    const double coins = Count("coins"), pay = CoinsFor(*sent);
    Play("tap PostDesk/send\nwait 1");
    EXPECT_FALSE(IsOpen());
    Play("wait 2\ntap post_desk\nwait 1");
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(SoaringText::Instance()->IsActive()) << "why nothing happens";
    EXPECT_EQ(Count("coins"), coins);
    ASSERT_TRUE(RunUntil([] { return !Ship().IsMoving() && Ship().isAvailable(); }, 15));
    ASSERT_TRUE(RunUntil(IsBack, 5));

    LeaveFor(60);
    EXPECT_FALSE(Desk().IsWaitAnyRequests());
    Play("look post_desk\ntap post_desk\nwait 0.1\ntap post_desk\nwait 1");
    EXPECT_EQ(Count("coins"), coins + pay);
    ASSERT_TRUE(Desk().Requests[size_t(slot)]);
    EXPECT_FALSE(Desk().Requests[size_t(slot)]->IsComplete());
}

}
