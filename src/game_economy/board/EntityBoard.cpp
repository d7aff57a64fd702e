/*
 * Keeps the board's places, Tasks, filled with orders; an empty place is null. GenerateTasks fills
 * the empty ones at the start, on a new level, and after an order was paid or its wait ended. A
 * rejected order stays in its place, with the end of its wait in time, until the waiter or a paid
 * speed-up replaces it. With DoPendRewards the pay goes into Rewards, a pile that a tap collects;
 * otherwise goods and pay are exchanged at once.
 */
#include "game_economy/board/EntityBoard.h"

#include "core/collections/ExList.h"
#include "core/time/Clocks.h"
#include "economy/boosters/DecorBonusAbility.h"
#include "economy/pricing/GamePricing.h"
#include "economy/pricing/Payment.h"
#include "engine/object/Fields.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "state/entities/EntityData.h"
#include "town/vehicles/Vehicle.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityBoard::DeliveryTarget, Name, Image, Position, TaskId, MaxTasks, Level)
FIELDS(EntityBoard, taskGenerator, taskCount, questRejectWait, DoPendRewards, PossibleTargets)

// What is read from the configuration and the player

double EntityBoard::OfLevel(const Expression& formula) const { return formula.Evaluate({{"L", GetPlayer()->Level()}}); }

// Kept from going below zero, since GenerateTasks turns it into an unsigned size.
int EntityBoard::TaskCount() const { return std::max(RoundTo(OfLevel(taskCount)), 0); }
int64_t EntityBoard::RejectTime() const { return RoundTo<int64_t>(OfLevel(questRejectWait)); }
TaskData* EntityBoard::TaskGenerator() const { return TaskDatabase::Instance()[taskGenerator]; }

const EntityBoard::DeliveryTarget* EntityBoard::TargetOf(const QuestInfo& order) const {
    auto index = size_t(int(order.questGiver));  // -1 is past any end
    return index < PossibleTargets.size() ? &PossibleTargets[index] : nullptr;
}

bool EntityBoard::IsAvailable() const { return !Vehicle || Vehicle->Available(); }
SceneObject* EntityBoard::VehicleObject() const { return Vehicle ? &Vehicle->GetObject() : nullptr; }
::Tasks& EntityBoard::OrderBook() const { return *::Tasks::Get(GetPlayer()); }

// Life

void EntityBoard::Init() {
    Base::Init();
    Tasks.clear();
    Player::OnLevelUp.Add<&EntityBoard::OnLvlUP>(this);
    if (!map) return;
    map->SetDraggable(false);
    map->OnSelectFirst.Add<&EntityBoard::Clicked>(this);
}

void EntityBoard::Start() {
    Base::Start();
    GenerateTasks(false);
}

void EntityBoard::OnLvlUP(Player& player) {
    if (&player == GetPlayer()) GenerateTasks(false);
}

void EntityBoard::OnViewEnable() {
    Base::OnViewEnable();
    Vehicle = GetViewComponentInChildren<::Vehicle>();
    if (Vehicle) {
        Vehicle->OnReturnEvent.Add<&EntityBoard::CallAvailable>(this);
        Vehicle->SummonInstant();
    }
    // Runs on the view, so waits are checked only while there is one. They are measured by the
    // clock, though, and one that ended meanwhile is noticed on the first pass.
    ViewObject()->StartRoutine(rejectionWaiter, RQuestWaiter());
}

void EntityBoard::OnViewDisable() {
    Base::OnViewDisable();
    rejectionWaiter.Stop();
    if (Vehicle) Vehicle->OnReturnEvent.Remove<&EntityBoard::CallAvailable>(this);
    Vehicle = nullptr;
}

// The places

// Each raise of the order book may lead back here, so no place is kept in hand across one.
void EntityBoard::GenerateTasks(bool rejectOld) {
    if (!IsRepaired()) return;
    // A smaller count cuts places off at the end: going from 6 to 4 drops the last two with what
    // they hold.
    Tasks.resize(size_t(TaskCount()));
    // An order that the order book refuses to reject keeps its place.
    if (rejectOld)
        for (size_t i = Tasks.size(); i-- > 0;)
            if (SharedOrder old = Tasks[i]; old && OrderBook().QuestReject(old))
                std::ranges::replace(Tasks, old, nullptr);

    bool isAnyNew = false;
    for (size_t i = Tasks.size(); i-- > 0;) {
        // A nested call may have shortened the list or filled this place already. The size is
        // tested again below, because MakeOrder can set off such a call too.
        if (i >= Tasks.size() || Tasks[i]) continue;
        SharedOrder order = MakeOrder();
        if (!order || i >= Tasks.size()) continue;
        Tasks[i] = std::move(order);
        isAnyNew = true;
    }
    // Raised once for the whole pass, however many places were filled.
    if (isAnyNew) OnGenerateTasks(*this);
}

SharedOrder EntityBoard::MakeOrder() {
    std::vector<const DeliveryTarget*> free;
    for (const DeliveryTarget& target : PossibleTargets)
        if (FreeTarget(target)) free.push_back(&target);
    // None is chosen when every target is full or above the player's level, or when none is
    // configured. The board's own generator then makes the order, as it does for a target whose
    // TaskId finds none.
    const DeliveryTarget* chosen = ExList::GetRandom(free);

    TaskData* generator = chosen ? TaskDatabase::Instance()[chosen->TaskId] : nullptr;
    SharedOrder order = OrderBook().AddQuest(generator ? generator : TaskGenerator());
    // The distance from the start of the list is the index, so the third target gives 2. TargetOf
    // turns it back into the target.
    if (order) order->questGiver = chosen ? int8_t(chosen - PossibleTargets.data()) : int8_t(-1);
    return order;
}

bool EntityBoard::FreeTarget(const DeliveryTarget& target) const {
    if (GetPlayer()->Level() < target.Level) return false;
    auto isItsOwn = [&](const SharedOrder& order) { return order && TargetOf(*order) == &target; };
    // A rejected order that is still waiting counts as well, so its target isn't free again before
    // its place is.
    return std::ranges::count_if(Tasks, isItsOwn) < target.MaxTasks;
}

// If the order has left its place already, this only fills what is empty.
void EntityBoard::Replace(const SharedOrder& order) {
    std::ranges::replace(Tasks, order, nullptr);
    GenerateTasks(false);
}

// Empties the places whose wait is over and leaves refilling them to the caller. It only ever sets
// isAnyWaiting to true, so the caller must clear it first.
bool EntityBoard::RemoveEnded(bool& isAnyWaiting) {
    const int64_t longestWait = RejectTime();
    bool isAnyEnded = false;
    for (size_t i = Tasks.size(); i-- > 0;) {
        // Only a rejected order has a time above zero; the others stay as they are.
        if (!Tasks[i] || Tasks[i]->time <= 0) continue;
        // Bounds the wait by what the board's formula gives at the present level.
        Tasks[i]->time = Clocks::Bounded(Tasks[i]->time, longestWait);
        if (Tasks[i]->time > Clocks::Time()) {
            isAnyWaiting = true;
            continue;
        }
        // The order is shared, so whoever still holds it sees that its wait is over.
        Tasks[i]->time = -1;
        Tasks[i] = nullptr;
        isAnyEnded = true;
    }
    return isAnyEnded;
}

Routine EntityBoard::RQuestWaiter() {
    // Lets OnViewEnable or TryRejectQuest finish before any place changes.
    co_await NextFrame();
    // Looks once a second and ends when nothing is waiting any more; the next rejection starts it
    // again.
    for (bool isAnyWaiting = true; isAnyWaiting; co_await Seconds(1)) {
        isAnyWaiting = false;
        if (RemoveEnded(isAnyWaiting)) GenerateTasks(false);
    }
}

// Filling an order

bool EntityBoard::IsOffered(const SharedOrder& order) const {
    // Checked before filling or rejecting, since a caller may still hold an order that the board
    // has replaced.
    return order && !order->IsComplete() && Player::IsCurrent(GetPlayer()) && std::ranges::count(Tasks, order) > 0;
}

// The storages are asked for each kind's total, since an order may name one twice.
bool EntityBoard::CanCompleteQuest(const SharedOrder& order) const {
    return order && PlayerItems::Current()->CanRemoveItems(QuestHelper::ToItems(order->Tasks));
}

// Taken by value: a reference to a place in Tasks would lose its order when Replace empties that
// place.
void EntityBoard::TryCompleteQuest(SharedOrder order) {
    if (!IsOffered(order)) return;
    if (DoPendRewards) Pay(order);
    else Exchange(order);
}

void EntityBoard::Pay(const SharedOrder& order) {
    auto onPaid = [this, order] {
        // The pile grows before the order is closed, so those who hear OnQuestComplete find the
        // pay in it.
        PlayerItems::AddItemsToListWithoutDuplicates(QuestHelper::ToItems(order->Rewards), Rewards);
        DoCompleteQuest(order);
    };
    Payment::Pay(QuestHelper::ToItems(order->Tasks), {this, onPaid}, {}, VehicleObject());
}

void EntityBoard::Exchange(const SharedOrder& order) {
    auto onPaid = [this, order] {
        OnCollectReward(true);
        DoCompleteQuest(order);
    };
    // A player who holds everything was refused for want of room.
    auto onRefused = [this, order] {
        OnCollectReward(false);
        if (CanCompleteQuest(order))
            PlayerItems::Get(GetPlayer())->StorageRequestUpgrade(QuestHelper::ToItems(order->Rewards));
    };
    // Announces the attempt; whichever callback follows reports its outcome with OnCollectReward.
    OnBeforeCollectReward();
    QuestHelper::TryExchangeItems(*order, {this, onPaid}, GetPlayer(), ViewGameObject(), ProcessMethod::Reject,
                                  {this, onRefused});
}

void EntityBoard::DoCompleteQuest(const SharedOrder& order) {
    // The order is closed and announced while it still has its place. Replace comes last, because
    // it may bring in new orders.
    OrderBook().QuestComplete(order);
    OnQuestComplete(*this, order);
    if (Vehicle) {
        if (const DeliveryTarget* target = TargetOf(*order)) Vehicle->Send(target->Position);
        else Vehicle->Send();
    }
    Replace(order);
}

// Rejecting an order

bool EntityBoard::TryRejectQuest(SharedOrder order) {
    if (!IsOffered(order) || !OrderBook().QuestReject(order)) return false;
    // With the clock at 1000 and a wait of 600, the place may be filled again from 1600 on.
    order->time = Clocks::Time() + RejectTime();
    OnQuestRejected(*this, order);
    // The waiter may have ended for want of anything to wait for. Without a view, the next
    // OnViewEnable starts it.
    if (ViewObject()) ViewObject()->StartRoutine(rejectionWaiter, RQuestWaiter());
    return true;
}

int64_t EntityBoard::SecondsLeft(const QuestInfo& order) const {
    return std::max<int64_t>(order.time - Clocks::Time(), 0);
}

int EntityBoard::SpeedUpPrice(const QuestInfo& order) const {
    return RoundTo(GamePricing::SpeedUpPrice(TruncateTo(double(SecondsLeft(order))), &GetEntityData()));
}

void EntityBoard::SpeedUp(SharedOrder order) {
    // Also turns down an order that was never rejected, since its time isn't ahead of the clock.
    if (!order || order->time < Clocks::Time() || !Player::IsCurrent(GetPlayer())) return;
    Payment::Pay(Item(Item::GemID(), SpeedUpPrice(*order)), {this, [this, order] { Replace(order); }}, {},
                 VehicleObject());
}

// The pile

// A visitor's tap must neither collect his friend's pile nor offer him that friend's storage.
bool EntityBoard::Clicked(bool) { return Player::IsCurrent(GetPlayer()) && TakeRewards(); }

float EntityBoard::PileFactor() const {
    // A bonus of 25 percent gives 1.25. It is applied when the pile is taken and not when the
    // order is filled.
    return 1 + DecorBonusAbility::PercentOf(BoosterType::IncreaseBoardReward) / 100;
}

ItemList EntityBoard::RaisedRewards() const {
    return Item::Process(Rewards, [&](const Item& item) { item.SetCount(item.Count() * PileFactor()); });
}

bool EntityBoard::TakeRewards() {
    if (!GotRewards() || !IsAvailable()) return false;
    PlayerItems& storages = *PlayerItems::Get(GetPlayer());
    const ItemList paid = RaisedRewards();
    // Asked before the events, so a lack of room raises neither of them and the pile stays.
    if (!storages.EnsureRoom(paid)) return false;
    OnBeforeCollectReward();
    SceneObject* source = Vehicle ? VehicleObject() : ViewGameObject();
    const bool isPaid = storages.AddItems(paid, source, ProcessMethod::Reject, DisplayType::Drop);
    OnCollectReward(isPaid);
    // Emptied only after the storages took it; otherwise the player can try again.
    if (isPaid) Rewards.clear();
    return isPaid;
}

void EntityBoard::PlayFirstApperance(const ItemList& items) {
    ItemList pile;
    // Starts from an empty list, so these items replace the pile that was there.
    Rewards = PlayerItems::AddItemsToListWithoutDuplicates(items, pile);
    if (Vehicle) Vehicle->PlayFirstAppearance();
}

// Saving

JsonObject EntityBoard::Serialize() {
    JsonObject json = Base::Serialize();
    JsonArray orders, pile;
    // Empty places aren't saved. GenerateTasks brings the list back to TaskCount.
    for (const SharedOrder& order : Tasks)
        if (order) orders.Add(order->Serialize());
    json.Set("t", orders);
    for (const Item& item : Rewards) pile.Add(item.Serialize());
    if (GotRewards()) json.Set("rew", pile);
    return json;
}

void EntityBoard::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    const JsonArray orders = json.GetArray("t");
    Tasks.assign(orders.Count(), nullptr);
    for (size_t i = Tasks.size(); i-- > 0;) Tasks[i] = OrderBook().AddQuest(orders[i].AsObject());

    Rewards.clear();
    for (const JsonValue& entry : json.GetArray("rew"))
        if (Item item(entry.AsObject()); item.Count() > 0) PlayerItems::AddItemsToListWithoutDuplicates(item, Rewards);

    bool isAnyEmpty = false;
    const int64_t longestWait = RejectTime();
    for (size_t i = Tasks.size(); i-- > 0;) {
        // As in RemoveEnded, before the wait is compared with the clock. One that still runs keeps
        // its place for the waiter.
        if (Tasks[i]) Tasks[i]->time = Clocks::Bounded(Tasks[i]->time, longestWait);
        // A premade order is saved without its wait, and every order once that is over.
        const bool isOver =
            Tasks[i] && (Tasks[i]->time > 0 || Tasks[i]->IsComplete()) && Tasks[i]->time < Clocks::Time();
        if (isOver) {
            Tasks[i]->time = -1;
            Tasks[i] = nullptr;
        }
        isAnyEmpty |= !Tasks[i];
    }
    // Comes after the loop, so that new orders aren't mixed in while the saved ones are still
    // being checked.
    if (isAnyEmpty) GenerateTasks(false);
}
