/*
 * Hands goods to all who ask for them: people in town, order boards, delivery yards, the creature
 * and the tourists. Each visit checks first that the place is repaired or the customer is waiting,
 * then asks needs whether the goods may go, and only then passes the deed to Do with a name and
 * its seconds. The deed reports whether it really happened, mostly by looking at the order or the
 * slot afterwards.
 */
#include "play/simulated/Customers.h"

#include "economy/production/ComponentJobQueueData.h"
#include "game_economy/board/EntityBoard.h"
#include "play/simulated/Knowledge.h"
#include "quests/orders/QuestHelper.h"
#include "seasonal/winter/EntityGrot.h"
#include "side_features/delivery/EntityMultiDelivery.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "tourists/tourists/EntityAttraction.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/tourists/EntityTouristController.h"

namespace Simulated {

void Customers::FillOrders() {
    ServePeople();
    for (const Ref<EntityBoard>& board : All<EntityBoard>()) FillOrdersOf(*board);
    for (const Ref<EntityMultiDelivery>& yard : All<EntityMultiDelivery>()) FillBoxesOf(*yard);
}

void Customers::ServePeople() {
    for (const Ref<EntityNPC>& customer : All<EntityNPC>()) {
        // Tourists are left to SendTourists, which starts a job for them instead of completing the
        // quest here.
        if (!customer || dynamic_cast<EntityTourist*>(customer.Get()) || !customer->IsWaitingForQuest()) continue;
        const SharedOrder order = customer->Quest();
        if (!order->Ready() || !needs.MayFill(*order)) continue;
        // The quest is completed only if the goods could be taken, as the second call is skipped
        // when the first fails.
        Do("serve people in town", 4,
           [&] { return Items().RemoveItems(QuestHelper::ToItems(order->Tasks)) && customer->TryCompleteQuest(); });
    }
}

void Customers::FillOrdersOf(EntityBoard& board) {
    if (NeedsRepair(board)) return;
    // Comes before the orders, because the loop below stops as long as a reward is waiting.
    if (board.GotRewards() && board.IsAvailable()) Do("take the wagon's pay", 1.5, [&] { return board.TakeRewards(); });
    // Walks over a copy, so that completing an order may change the board's own list. The board is
    // asked again before each order, since the last one may have sent it off.
    for (const SharedOrder& order : std::vector(board.Tasks)) {
        if (!board.IsAvailable() || board.GotRewards()) break;
        if (order && !order->IsComplete() && board.CanCompleteQuest(order) && needs.MayFill(*order))
            Do(board.Name() == "order_board" ? "orders of the board" : "orders by helicopter", 5, [&] {
                board.TryCompleteQuest(order);
                return order->IsComplete();
            });
    }
}

void Customers::FillBoxesOf(EntityMultiDelivery& yard) {
    if (NeedsRepair(yard)) return;
    const bool isDesk = yard.Name() == "post_desk";
    const std::string name = isDesk ? "orders of the sky post" : "boxes of the delivery yard";
    // The yard is back only when its timer has finished. The desk also counts as back when no
    // timer runs at all.
    const bool isBack = yard.IsTimerFinished() || (isDesk && !yard.IsTimerInProgress());
    for (size_t slot = 0; slot < yard.Requests.size(); ++slot) {
        const SharedOrder order = yard.Requests[slot];
        if (!order) continue;
        if (order->IsComplete() && isBack) {
            Do(name, 1.5, [&] {
                MultiDeliveryController::GetReward(yard, order, nullptr);
                // An emptied slot of the desk gets its next request at once. The deed counts when
                // the slot no longer holds the old order, be it empty or refilled.
                if (isDesk && !yard.Requests[slot]) MultiDeliveryController::GenerateRequests(yard, int(slot));
                return yard.Requests[slot] != order;
            });
        } else if (!order->IsComplete() && order->Ready() && needs.MayFill(*order) &&
                   (!isDesk || yard.IsWaitAnyRequests())) {
            Do(name, 3, [&] {
                MultiDeliveryController::CompleteRequest(yard, order, nullptr);
                return order->IsComplete();
            });
        }
    }
}

void Customers::FeedCreature() {
    for (const Ref<EntityGrot>& creature : All<EntityGrot>())
        if (const SharedOrder meal = creature->Quest();
            meal && creature->IsAwake() && meal->Ready() && needs.MayFill(*meal))
            Do("feed the creature", 4, [&] {
                // Ready and MayFill have been checked above. Whether the deed counts is read from
                // the meal after the creature has played its part.
                Items().RemoveItems(QuestHelper::ToItems(meal->Tasks));
                creature->PlayComplete();
                return meal->IsComplete();
            });
}

// Lets the arrived in first, then does at most one thing for each tourist: take a present, serve
// the running quest, or send him to an attraction.
void Customers::SendTourists() {
    EntityTouristController* station = EntityTouristController::Current();
    if (!station || NeedsRepair(*station)) return;
    if (station->GotArrived())
        Do("let tourists in", 2, [&] { return station->ReleaseTourists(true), !station->GotArrived(); });
    for (const Ref<EntityTourist>& tourist : All<EntityTourist>()) {
        if (!tourist) continue;
        if (tourist->IsPresentReady() && !tourist->Quest()) {
            const bool isIn = tourist->CurrentEntityState() == EntityState::NONE;
            // A present that is ready outside this state is left for a later visit, and the
            // tourist is not served or sent meanwhile.
            if (isIn) Do("tourists' presents", 2, [&] { return tourist->TakePresent(), true; });
        } else if (const SharedOrder order = tourist->Quest()) {
            // An order is passed over while the tourist has a view object or his job is already
            // running.
            if (tourist->ViewObject() || tourist->Job()->GotJob() || !order->Ready() || !needs.MayFill(*order))
                continue;
            Do("serve tourists", 3,
               [&] { return Items().RemoveItems(QuestHelper::ToItems(order->Tasks)) && (tourist->StartJob(), true); });
        } else {
            for (const EntityTourist::Request& request : tourist->Requests()) {
                auto* attraction = dynamic_cast<EntityAttraction*>(Farm().GetEntity(request.Target));
                if (request.IsComplete || !attraction || station->IsSpotFull(*attraction)) continue;
                // The first request that gives him a quest ends the search. When one fails, the
                // next attraction is tried.
                if (Do("send tourists", 3, [&] { return tourist->TakeQuest(attraction), bool(tourist->Quest()); }))
                    break;
            }
        }
    }
}

}
