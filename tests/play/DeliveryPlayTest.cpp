/*
 * Follows the delivery lorry through a whole trip: it parks, shows its orders, leaves with three
 * filled boxes, and returns with the rewards. The helpers look the yard up at each call, and the
 * conditions for RunUntil join its state with what is visible, so a step counts as reached when
 * both agree. A second test checks on an upright screen that the boxes can be touched.
 */
#include "core/time/Clocks.h"
#include "engine/draw/Camera.h"
#include "engine/system/Screen.h"
#include "play/PlayTest.h"
#include "side_features/delivery/DeliveryTransportViewController.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"
#include "windows/progress/UIProgressInterface.h"
#include "world/map/Map.h"

namespace {

class DeliveryPlay : public PlayTest {
protected:
    static EntityMultiDelivery& Yard() {
        return dynamic_cast<EntityMultiDelivery&>(*PlayerEntities::Current()->GetEntity("delivery_yard"));
    }
    static DeliveryTransportViewController& Lorry() {
        return *Yard().GetViewComponentInChildren<DeliveryTransportViewController>();
    }
    // A part that doesn't exist counts as unseen, and so does one whose parent is switched off.
    static bool IsSeen(std::string_view part) {
        const SceneObject* look = Yard().ViewGameObject()->FindChild(part);
        return look && look->IsActiveInScene();
    }
    static bool IsParked() { return Lorry().isAvailable() && IsSeen("first/look"); }
    static bool HasOpenOrders() { return Yard().IsWaitRequests() && IsSeen("first/look/count"); }
};

}

TEST_F(DeliveryPlay, TheLorryTakesThreeBoxesAndIsBackOnTimeAlsoAfterARestart) {
    Launch(10);
    Play("look delivery_yard\nzoom 0");
    ASSERT_TRUE(RunUntil(IsParked, 30)) << "with the first rewards";
    EXPECT_FALSE(IsSeen("fourth/look"));
    Play("tap delivery_yard");
    ASSERT_TRUE(RunUntil(HasOpenOrders, 5));

    // Hands over what the orders ask for. NoCheck is there so that a full storage doesn't stand in
    // the way.
    for (const SharedOrder& order : Yard().Requests)
        for (const Item& wanted : order->Tasks)
            PlayerItems::Current()->AddItem(wanted, nullptr, ProcessMethod::NoCheck);
    // The first tap fills the box, and the second finds it filled, so it brings a message and
    // nothing else.
    Play("tap delivery_yard/first\nwait 1\ntap delivery_yard/first\nwait 1");
    EXPECT_TRUE(SoaringText::Instance()->IsActive()) << "why nothing happens";
    // The fourth box isn't shown at this level, so the third one sends the lorry off.
    Play("tap delivery_yard/second\nwait 1\ntap delivery_yard/third\nwait 6");
    EXPECT_TRUE(Lorry().IsMoving());
    EXPECT_FALSE(IsSeen("first/look"));
    Play("tap delivery_yard\nwait 1");
    EXPECT_TRUE(GUIManager::GetWindow<UIProgressInterface>()->IsOpened());
    Play("tap Progress/close\nwait 1");

    // The arrival is a point in time, not a duration, so being away must not shift it.
    const int64_t arrival = Yard().arriveTime;
    LeaveFor(200);
    EXPECT_EQ(Yard().arriveTime, arrival);
    Play("look delivery_yard");
    // Stops 20 seconds short of the arrival: with 3600 to go it skips 3580. The drive up to the
    // yard can then be watched, and it has to end within 2 seconds of the promised time.
    Skip(double(arrival - Clocks::Time()) - 20);
    ASSERT_TRUE(RunUntil([] { return Lorry().IsMoving(); }, 20));
    ASSERT_TRUE(RunUntil([] { return !Lorry().IsMoving(); }, 30));
    EXPECT_NEAR(double(Clocks::Time()), double(arrival), 2);
    ASSERT_TRUE(RunUntil(IsParked, 5));

    const std::vector<SharedOrder> done = Yard().Requests;
    const double coins = Count("coins");
    double promised = 0;
    // Adds up the coins alone, as other rewards don't go into the count compared below.
    for (const SharedOrder& order : done)
        for (const Item& reward : order->Rewards) promised += reward.Id() == Item::CoinID() ? reward.Count() : 0;
    // Three quick taps must pay out once. The sum is compared again when the new orders are open,
    // in case a second payment arrives late.
    Play("tap delivery_yard/second\nwait 0.2\ntap delivery_yard\nwait 0.2\ntap delivery_yard");
    EXPECT_EQ(Count("coins"), coins + promised);
    ASSERT_TRUE(RunUntil(HasOpenOrders, 5));
    EXPECT_EQ(Count("coins"), coins + promised);
}

TEST_F(DeliveryPlay, TheWheelsBubbleLeavesItsBoxesFreeOnAnUprightPhone) {
    Screen::SetSize({900, 1600});
    Launch(12);
    Play("give chip 1\nlook delivery_yard\nwait 1");
    ASSERT_TRUE(RunUntil(IsParked, 30));
    for (const char* box : {"first", "second", "third"}) {
        // Goes from the box to the screen and back into a ray, which then hits whatever lies
        // foremost under a finger there. That has to be part of the yard and not something in
        // front of it.
        const Vector3 middle = Yard().ViewGameObject()->FindChild(Format("{0}/look/count", box))->Position();
        const Ray ray = Camera::Main()->ScreenToRay(Camera::Main()->WorldToScreen(middle));
        EXPECT_TRUE(Map::GetScreenPointObject(ray, 0)->IsChildOf(*Yard().ViewGameObject())) << box;
    }
}
