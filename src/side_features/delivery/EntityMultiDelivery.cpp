/*
 * Keeps the orders of a row of boxes and the moment the transport is back, answers questions about
 * them, and saves and loads them. Init makes one empty slot for each box and hands the building to
 * MultiDeliveryController once the player is loaded. An arriveTime of -1 means that no transport
 * has ever left, 0 that no timer is set, and more than 0 is a moment on the game clock. The number
 * of boxes and the timeouts are formulas of the player's level, so they can change while orders
 * are held.
 */
#include "side_features/delivery/EntityMultiDelivery.h"

#include "core/time/Clocks.h"
#include "economy/pricing/GamePricing.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "side_features/delivery/MultiDeliveryController.h"
#include "state/player/Player.h"

FIELDS(EntityMultiDelivery::DeliveryTarget, Name, Image, TaskId, MaxTasks, Level)
FIELDS(EntityMultiDelivery, deliveryTargets, boxCount, timeout, firstFreeReward, instantReward, useUniqueRequests,
       numCycles)

static constexpr int MostBoxes = 100;

void EntityMultiDelivery::Init() {
    Base::Init();
    Requests.assign(size_t(BoxCount()), nullptr);
    Clocks::OnSetBack.AddOnce<&EntityMultiDelivery::BoundWaits>(this);
    // The controller fills a building without orders, so it must not see the slots before the
    // saved orders are in them.
    if (GetPlayer()->Loaded()) MultiDeliveryController::AfterLoadInit(*this);
    else Player::OnLoadFinished.Add<&EntityMultiDelivery::OnLoadFinished>(this);
}

void EntityMultiDelivery::OnLoadFinished(Player& loaded, bool) {
    // The event tells of any player's loading; the listening goes on until this building's own
    // player is loaded.
    if (&loaded != GetPlayer()) return;
    Player::OnLoadFinished.Remove<&EntityMultiDelivery::OnLoadFinished>(this);
    MultiDeliveryController::AfterLoadInit(*this);
}

// Queries

int EntityMultiDelivery::BoxCount() const {
    // Bounded because it becomes the size of a vector: a formula that yields -2 gives 0 boxes, one
    // that yields 250 gives 100.
    return Clamp(boxCount.EvaluateToInt({{"L", GetPlayer()->Level()}}), 0, MostBoxes);
}

int EntityMultiDelivery::Timeout() const {
    if (timeout.empty()) return Log::Error(LogName() + " has no timeout", this), 0;
    return TimeoutAfter(DroppedRequests);
}

int EntityMultiDelivery::TimeoutAfter(size_t droppedRequests) const {
    // The last entry serves for all further drops: with 600 and 900, no drop gives 600 and one or
    // five give 900. The list must not be empty, as size() - 1 would wrap round.
    return timeout[std::min(droppedRequests, timeout.size() - 1)].EvaluateToInt({{"L", GetPlayer()->Level()}});
}

void EntityMultiDelivery::BoundWaits() {
    // The arrival is bounded by the timeout that holds now, the orders' own times by the longest
    // of all.
    if (IsTimerInProgress()) arriveTime = Clocks::Bounded(arriveTime, Timeout());
    // How many had been dropped when an order's wait began may be forgotten by now.
    int longest = 0;
    for (size_t dropped = 0; dropped < timeout.size(); ++dropped) longest = std::max(longest, TimeoutAfter(dropped));
    for (const SharedOrder& order : Requests)
        if (order) order->time = Clocks::Bounded(order->time, longest);
}

int EntityMultiDelivery::SecondsTillArrival() const {
    // A timer that never ran and one that has ended both give 0, which is why the timer queries
    // also ask for an arriveTime above 0.
    return arriveTime > 0 ? std::max(0, TruncateTo(double(arriveTime - Clocks::Time()))) : 0;
}

Item EntityMultiDelivery::GetSpeedUpPrice() const {
    return Item(Item::GemID(), GamePricing::SpeedUpPrice(TruncateTo(double(arriveTime - Clocks::Time()))));
}

TaskData* EntityMultiDelivery::DefaultRequestGenerator() const {
    return deliveryTargets.empty() ? nullptr : TaskDatabase::Instance()[deliveryTargets.front().TaskId];
}

// A slot without an order is neither open nor done.
static bool IsOpen(const SharedOrder& order) { return order && !order->IsComplete(); }
static bool IsDone(const SharedOrder& order) { return order && order->IsComplete(); }

bool EntityMultiDelivery::IsAllRequestsComplete() const {
    // Compared with the formula and not with the number of slots: when a new level raises 3 boxes
    // to 4, three done orders aren't all until the fourth slot is there.
    return std::ranges::count_if(Requests, std::not_fn(IsOpen)) == BoxCount();
}
bool EntityMultiDelivery::IsWaitRequests() const { return std::ranges::any_of(Requests, IsOpen); }
bool EntityMultiDelivery::IsWaitAnyRequests() const { return std::ranges::none_of(Requests, IsDone); }
bool EntityMultiDelivery::IsWaitReward() const { return std::ranges::none_of(Requests, IsOpen); }

// Saving

JsonObject EntityMultiDelivery::Serialize() {
    JsonObject json = Base::Serialize();
    JsonArray orders;
    // Empty slots aren't saved, so gaps close on loading: A, none, B come back in the first two
    // boxes.
    for (const SharedOrder& order : Requests)
        if (order) orders.Add(order->Serialize());
    json.Set("dr", ToText(int(DroppedRequests)));
    json.Set("art", ToText(arriveTime));
    json.Set("rew", std::move(orders));
    json.Set("ft", wasFirstTasks);
    return json;
}

// Of more orders than there are boxes, those that were paid come first.
static std::vector<JsonObject> OrdersThatFit(const JsonArray& saved, size_t boxes) {
    std::vector<JsonObject> fitting;
    for (const JsonValue& entry : saved) fitting.push_back(entry.AsObject());
    if (fitting.size() <= boxes) return fitting;
    // For 3 boxes and the saved orders A, B, C, D, of which B and D are complete, this keeps B, D,
    // A and leaves out C.
    std::ranges::stable_partition(
        fitting, [](const JsonObject& order) { return order.Get("st", QuestState::Active) == QuestState::Complete; });
    fitting.resize(boxes);
    return fitting;
}

void EntityMultiDelivery::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    DroppedRequests = json.GetWithin<uint8_t>("dr", 0, 0, 255);
    arriveTime = json.GetWithin<int64_t>("art", NoTimer, NeverStarted, Clocks::LastSecond);
    wasFirstTasks = json.Get("ft", false);
    Requests.assign(size_t(BoxCount()), nullptr);
    const std::vector<JsonObject> saved = OrdersThatFit(json.GetArray("rew"), Requests.size());
    for (size_t i = saved.size(); i-- > 0;) Requests[i] = Tasks::Get(GetPlayer())->AddQuest(saved[i]);
    // Comes last, since it reads the dropped count, the arrival and the orders set above.
    BoundWaits();
}
