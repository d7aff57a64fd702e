/*
 * Moves a delivery building through its cycle: fill the boxes with orders, take payment for each,
 * send the transport, hand out the rewards and begin again. CheckState is the hub: it reads the
 * timer and the boxes and takes the next step, and a queued call brings it back when the transport
 * is due. Methods that change an order or the timer therefore change the state first and then call
 * it. The state itself is in EntityMultiDelivery, and views follow through the events.
 */
#include "side_features/delivery/MultiDeliveryController.h"

#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "economy/pricing/Payment.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "entities/repair/ComponentRepairableData.h"
#include "entities/repair/Repairs.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "side_features/delivery/EntityMultiDelivery.h"

// Its place in the queue for the timer; the one under its own name is for new orders.
static Delay::Owner TimerOf(const EntityMultiDelivery& ent) {
    Delay::Owner owner(&ent);
    owner.name = "timer";
    return owner;
}

static bool HasNoOrders(const EntityMultiDelivery& ent) {
    // Also true of a building with no boxes at all.
    return std::ranges::all_of(ent.Requests, std::logical_not());
}

// Life

void MultiDeliveryController::AfterLoadInit(EntityMultiDelivery& ent) {
    // A building in need of repair gets no orders and no timer yet; OnRepaired comes back here.
    if (auto* repair = ent.GetData<ComponentRepairableData>(); repair && repair->NeedsRepair())
        return ComponentRepairable::OnRepaired.AddOnce<&OnRepaired>(&ent);
    Player::OnLevelUp.AddOnce<&OnLevelUp>(&ent);
    // Has to come before CheckState, which takes boxes without an open order for a finished set
    // and would send the transport.
    if (HasNoOrders(ent)) GenerateAll(ent, false);
    CheckState(ent);
}

void MultiDeliveryController::OnRepaired(EntityMultiDelivery* ent, EntityBase& repaired) {
    // The event tells of every repaired building. One with open orders is already running.
    if (&repaired != ent || ent->IsWaitRequests()) return;
    AfterLoadInit(*ent);
    // Boxes that the level has added meanwhile are filled as well; orders already held stay.
    ResizeAndFill(*ent);
}

void MultiDeliveryController::OnLevelUp(EntityMultiDelivery* ent) {
    if (ent->BoxCount() != std::ssize(ent->Requests)) ResizeAndFill(*ent);
}

void MultiDeliveryController::ResizeAndFill(EntityMultiDelivery& ent) {
    // Growing from 3 to 4 adds an empty slot, which GenerateAll then fills.
    ent.Requests.resize(size_t(ent.BoxCount()));
    GenerateAll(ent, false);
}

// Three cases: the timer has ended, it still runs, or no timer is set and no order is open, so
// that one has to start. With open orders and no timer there is nothing to do.
void MultiDeliveryController::CheckState(EntityMultiDelivery& ent) {
    if (ent.IsTimerFinished()) {
        Delay::RemoveQueue(TimerOf(ent));
        OnTimerFinished(ent);
        if (HasNoOrders(ent)) GenerateAll(ent, false);
    } else if (ent.IsTimerInProgress()) {
        CheckAtArrival(ent);
    } else if (!ent.IsWaitRequests()) {
        AllRequestComplete(ent);
    }
}

void MultiDeliveryController::AllRequestComplete(EntityMultiDelivery& ent) {
    const bool isFirst = ent.arriveTime < 0;
    // The first transport is back at once: at second 1000 the arrival is set to 999, which counts
    // as finished. Later ones take the timeout, so 600 gives 1600.
    ent.arriveTime = Clocks::Time() + (isFirst ? -1 : ent.Timeout());
    OnAllRequestComplete(ent);
    // Goes over a copy, because GetReward empties the slots of the original.
    if (ent.InstantReward())
        for (const SharedOrder& order : std::vector(ent.Requests)) GetReward(ent, order, ent.ViewGameObject());
    // Rewards that were taken at once have ended the timer.
    if (ent.arriveTime > 0) CheckAtArrival(ent);
}

// On the game clock, which goes on while the game is paused. The second more lets the timer end first.
void MultiDeliveryController::CheckAtArrival(EntityMultiDelivery& ent) {
    // With 600 seconds left it looks again after 601. Should the timer still run then, CheckState
    // queues another look.
    Delay::CallInQueueLate({&ent, [&ent] { CheckState(ent); }}, TimerOf(ent), ent.SecondsTillArrival() + 1,
                           Delay::Conditions());
}

// Orders

// Orders that others have taken the place of. Left in the book, they would still count as asked for, which makes their
// goods rarer in new ones.
static void Withdraw(const EntityMultiDelivery& ent, const std::vector<SharedOrder>& replaced) {
    Tasks& book = *Tasks::Get(ent.GetPlayer());
    // Orders that are paid or still in a box are left alone.
    for (const SharedOrder& order : replaced)
        if (order && order->State == QuestState::Active && !std::ranges::count(ent.Requests, order))
            book.QuestCancel(order);
}

SharedOrder MultiDeliveryController::GenerateRequest(EntityMultiDelivery& ent) {
    const auto& targets = ent.DeliveryTargets();
    if (targets.empty()) return Log::Error(ent.LogName() + " has no delivery targets", &ent), nullptr;
    const int giver = Random::Range(0, int(targets.size()));
    SharedOrder order = Tasks::Get(ent.GetPlayer())->AddQuest(TaskDatabase::Instance()[targets[size_t(giver)].TaskId]);
    // An index into the delivery targets, by which the order's giver can be found again.
    if (order) order->questGiver = int8_t(giver);
    return order;
}

void MultiDeliveryController::GenerateAll(EntityMultiDelivery& ent, bool force) {
    // Copied before slots are overwritten, so that Withdraw can tell which orders have gone.
    const std::vector<SharedOrder> former = ent.Requests;
    for (size_t i = ent.Requests.size(); i-- > 0;)
        if (force || !ent.Requests[i]) ent.Requests[i] = GenerateRequest(ent);
    // Doubles are replaced before OnGenerate, so listeners see the final set.
    if (ent.UseUniqueRequests()) MakeUnique(ent);
    Withdraw(ent, former);
    OnGenerate(ent);
    if (!ent.FirstFreeReward() || ent.wasFirstTasks) return;
    // The free set counts as paid and its transport as back a second ago, so a following
    // CheckState finds the timer finished. The flag is saved, which keeps this from happening
    // twice.
    for (const SharedOrder& order : ent.Requests) Tasks::Get(ent.GetPlayer())->SetPaid(order);
    ent.arriveTime = Clocks::Time() - 1;
    ent.wasFirstTasks = true;
}

void MultiDeliveryController::GenerateOne(EntityMultiDelivery& ent, int index) {
    if (index < 0 || index >= std::ssize(ent.Requests))
        return Log::Error(Format("{0} has no box {1}", ent.LogName(), index), &ent);
    const std::vector<SharedOrder> former = ent.Requests;
    // Whatever the box holds is replaced, even an open order.
    ent.Requests[size_t(index)] = GenerateRequest(ent);
    if (ent.UseUniqueRequests()) MakeUnique(ent);
    Withdraw(ent, former);
    OnGenerate(ent);
}

static int KeyItemOf(const QuestInfo& order) {
    // The last task that isn't empty, the same one BoxViewController::Init picks to show.
    for (const QuestTask& task : order.Tasks | std::views::reverse)
        if (task) return task.Id();
    return Item::NoKind;
}

// What the player has paid for is never drawn again, so the others make way for it.
void MultiDeliveryController::MakeUnique(EntityMultiDelivery& ent) {
    std::vector<int> taken;
    std::vector<SharedOrder> passedOver;
    // Paid orders are entered first, so an open order in an earlier box also gives way to a paid
    // one in a later box.
    for (const SharedOrder& order : ent.Requests)
        if (order && order->IsComplete()) taken.push_back(KeyItemOf(*order));
    int tries = 0;
    // The tries are shared by all boxes: with 10 cycles there are at most 11 new draws, after
    // which doubles may remain. The index stays put after a draw, so the new order is tested too.
    for (size_t i = 0; i < ent.Requests.size() && tries <= ent.NumCycles();) {
        SharedOrder& order = ent.Requests[i];
        const int key = order && !order->IsComplete() ? KeyItemOf(*order) : Item::NoKind;
        // Paid orders, empty slots and orders without goods have the key NoKind and are never
        // redrawn.
        if (key != Item::NoKind && std::ranges::count(taken, key)) {
            passedOver.push_back(std::exchange(order, GenerateRequest(ent)));
            ++tries;
        } else {
            taken.push_back(key);
            ++i;
        }
    }
    // Orders drawn and passed over in here are unknown to the caller's own copy, so they are
    // withdrawn here.
    Withdraw(ent, passedOver);
}

void MultiDeliveryController::CompleteRequest(EntityMultiDelivery& ent, const SharedOrder& request,
                                              SceneObject* target) {
    if (!request || request->IsComplete() || !std::ranges::count(ent.Requests, request) || !Repairs::IsAtHome(ent))
        return;
    // Copied, as the goods are needed again in the callback, which holds the order too.
    const ItemList wanted(request->Tasks.begin(), request->Tasks.end());
    auto complete = [&ent, request, wanted, target = Ref(target)] {
        PlayerItems::EffectStack removals;
        for (const Item& item : wanted)
            if (item) removals.push_back({item.Id(), -item.Count(), target, DisplayType::Drop});
        PlayerItems::EffectDelayExecute(std::move(removals));
        // Paid before CheckState, which otherwise would still count the order as open and not send
        // the transport after the last box.
        Tasks::Get(ent.GetPlayer())->SetPaid(request);
        OnRequestComplete(ent, request);
        CheckState(ent);
    };
    Payment::Pay(wanted, {&ent, complete}, {}, target, /*showBuyDialog*/ true, DisplayType::Hidden);
}

bool MultiDeliveryController::DropRequest(EntityMultiDelivery& ent, const SharedOrder& request) {
    auto slot = std::ranges::find(ent.Requests | std::views::reverse, request);
    // Settled before the slot is emptied, as the request may be a reference to that very slot. An
    // empty request would match an empty slot and doesn't count.
    const bool isHeld = request && slot != ent.Requests.rend();
    if (isHeld) {
        const SharedOrder dropped = std::exchange(*slot, nullptr);
        // Lengthens the wait that follows: with timeouts of 600 and 900, one drop gives 900.
        ++ent.DroppedRequests;
        OnDropRequest(ent, dropped);
    }
    // Dropping the last open order can complete the set: with two boxes paid and the third
    // dropped, the transport leaves.
    CheckState(ent);
    return isHeld;
}

void MultiDeliveryController::GetReward(EntityMultiDelivery& ent, const SharedOrder& asked, SceneObject* target) {
    const SharedOrder request = asked;  // it may be the slot itself, which is emptied
    if (!request || !std::ranges::count(ent.Requests, request) || !Repairs::IsAtHome(ent)) return;
    PlayerItems& items = *PlayerItems::Current();
    const ItemList rewards(request->Rewards.begin(), request->Rewards.end());
    // Without room nothing has changed yet, so the order stays in its box and can be asked for
    // again.
    if (!items.EnsureRoom(rewards)) return;
    // Shown as their categories say.
    items.AddItems(rewards, target, ProcessMethod::Reject, DisplayType::Normal);

    for (size_t i = ent.Requests.size(); i-- > 0;) {
        // The size is tested again here and after the event, since a listener may have resized the
        // boxes.
        if (i >= ent.Requests.size() || ent.Requests[i] != request) continue;
        Tasks::Get(ent.GetPlayer())->QuestComplete(request);
        OnRewardGet(ent, request);
        if (i < ent.Requests.size()) ent.Requests[i] = nullptr;
    }
    if (!HasNoOrders(ent)) return;

    // Not NeverStarted, or the next set would count as the first and come back without a wait.
    ent.arriveTime = EntityMultiDelivery::NoTimer;
    Delay::RemoveQueue(TimerOf(ent));  // it would send the transport off with nothing
    auto begin = [&ent] {
        // The next cycle starts from the first timeout again.
        ent.DroppedRequests = 0;
        GenerateAll(ent, false);
    };
    Delay::CallInQueueLate({&ent, begin}, &ent, 1, Delay::Conditions());
}

// The timer

void MultiDeliveryController::SpeedUp(EntityMultiDelivery& ent, const Callback<>& onSuccess) {
    if (!ent.IsTimerInProgress() || !Repairs::IsAtHome(ent)) return;
    auto finish = [&ent, onSuccess] {
        ent.arriveTime = Clocks::Time() - 1;
        // The caller is told before CheckState deals with the finished timer.
        onSuccess();
        CheckState(ent);
    };
    Payment::Pay(ent.GetSpeedUpPrice(), {&ent, finish}, {}, ent.ViewGameObject());
}

void MultiDeliveryController::InstantComplete(EntityMultiDelivery& ent) {
    // A moment already past, so CheckState takes the finished timer's branch at once, without a
    // payment.
    ent.arriveTime = Clocks::Time() - 1;
    CheckState(ent);
    OnInstantComplete(ent);
}
