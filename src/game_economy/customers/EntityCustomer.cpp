/*
 * Leads a customer through his visits by states: OnStateChanged decides whether an asked state is
 * granted, and OnAfterStateChanged does the work that belongs to it. The pool's event or his own
 * timer asks for MOVE_IN, WalkIn takes a position, OnStop turns an arrival into QUEST, and
 * WaitAtCounter makes the order. CompleteQuest frees the position and sends him out, and GoAway
 * queues the next visit for nextTimer. Without a view a state other than AWAY is merely noted, so
 * those who call him in change the state first and create the view after it.
 */
#include "game_economy/customers/EntityCustomer.h"

#include "core/collections/ExList.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "game_economy/customers/CustomerSpawner.h"
#include "presentation/effects/AudioController.h"
#include "presentation/effects/Effects.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/entities/PlayerEntities.h"
#include "town/units/TownUnit.h"
#include "town/units/UnitPathPosition.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityCustomer, generator, AwayInvisible, ShowRequired, QuestRequired)

static constexpr uint8_t CustomerClickPriority = 5;

void EntityCustomer::Install() {
    OnNPCCreate.AddOnce<&EntityCustomer::OnCreated>();
    OnNPCDestroy.AddOnce<&EntityCustomer::OnDestroyed>();
    CustomerSpawner::OnQuestPoolChanged.AddOnce<&EntityCustomer::GiveQuests>();
}

void EntityCustomer::OnCreated(EntityNPC& npc) {
    // When the game is left, entities go without a word.
    std::erase(Customers, nullptr);
    if (auto* customer = dynamic_cast<EntityCustomer*>(&npc)) Customers.push_back(customer);
}

void EntityCustomer::OnDestroyed(EntityNPC& npc) {
    // A null entry equals no NPC, so it stays until OnCreated sweeps it out.
    std::erase_if(Customers, [&](const EntityCustomer* customer) { return customer == &npc; });
}

// Whoever comes in spends a token, which calls this again from inside.
void EntityCustomer::GiveQuests() {
    // The loop goes over a copy, since a state change can run this method again from inside and
    // customers may come or go meanwhile. One who goes leaves a null in the copy, hence the check
    // below.
    std::vector<Ref<EntityCustomer>> all = Customers;
    for (EntityCustomer* customer : ExList::Shuffle(all)) {
        // Asked afresh for each one, as the customer before him may have used up the last position
        // or token.
        if (customer && customer->MayBeCalled() && customer->CanTakeQuest() && customer->CanMove()) {
            customer->StateChange(EntityState::MOVE_IN);
            customer->ViewObjectCreate();
        }
        // Checked also after a customer who was passed over, so a full counter ends the loop at
        // the first one.
        if (CustomerSpawner::ActivePool.size() >= CustomerSpawner::MaxCustomers()) return;
    }
}

// Only on the farm that is shown, and not while his view is going: that is what frees his position. While the farm
// appears, those who were on their way when it was left come first. Whoever stands there with his order has come.
bool EntityCustomer::MayBeCalled() const {
    const PlayerEntities& farm = *Controller();
    if (ViewObject() && IsWaitingForQuest()) return false;
    return GetPlayer() == Player::Active() && farm.IsShown() && !farm.IsLoading() && (!ViewObject() || GetUnit());
}

// A quarter of the pool's cooldown: 300 seconds give 75.
int EntityCustomer::QuestWaitTime() { return RoundTo(float(CustomerSpawner::QuestPoolCooldown()) * 0.25f); }

void EntityCustomer::Init() {
    Base::Init();
    anim = GetData<ComponentAnimatorData>();
    // A kind given by SetGenerator before this stands; otherwise the id is looked up.
    if (!generatorKind) generatorKind = GetTaskGenerator();
    for (Owned<UnlockConditionQuests>* condition : {&ShowRequired, &QuestRequired})
        if (!*condition) *condition = Make<UnlockConditionQuests>();
    // A listener is added where Init returns false. The unlocking of the second condition goes to
    // OnTimer, which cuts a running wait short and asks for MOVE_IN at once.
    if (!ShowRequired->Init(GetPlayer())) ShowRequired->OnUnlocked.AddOnce<&EntityCustomer::OnShowUnlocked>(this);
    if (!QuestRequired->Init(GetPlayer())) QuestRequired->OnUnlocked.AddOnce<&EntityCustomer::OnTimer>(this);
    map->FocusOnTap = false;
}

void EntityCustomer::OnShowUnlocked() {
    if (ViewObjectCreate()) PlayPuff();
}

void EntityCustomer::OnDestroy(bool clearing) {
    StopTimer();
    ShowRequired->Unsubscribe();
    QuestRequired->Unsubscribe();
    // Set before the base runs, so that OnViewDisable already knows it if the view goes in there.
    isClearing = clearing;
    Base::OnDestroy(clearing);
}

// The order

TaskData* EntityCustomer::Generator() const { return generatorKind; }
void EntityCustomer::SetGenerator(TaskData* value) { generatorKind = value; }
TaskData* EntityCustomer::GetTaskGenerator() { return TaskDatabase::Instance()[generator]; }

// The wait is over in the very second of nextTimer: with 1075, he is refused at 1074 and passes at
// 1075. One who took his position in WalkIn passes at the counter without needing another.
bool EntityCustomer::CanTakeQuest() const {
    if (Clocks::Time() < nextTimer || !QuestRequired->IsUnlocked()) return false;
    return CustomerSpawner::IsActive(*this) || CustomerSpawner::CanTakePosition(*this, false);
}

// The order alone is not enough: on his way, or without a position, he does not count as waiting.
bool EntityCustomer::IsWaitingForQuest() const {
    const EntityState state = CurrentEntityState();
    return Quest() && (state == EntityState::QUEST || state == EntityState::ATTACK) && CustomerSpawner::IsActive(*this);
}

void EntityCustomer::GenerateQuest() {
    if (!CanTakeQuest()) return;
    CancelQuest();
    SetQuest(OrderBook().AddQuest(Generator()));
    CustomerSpawner::TakePosition(*this, false);
}

void EntityCustomer::GiveQuest(SharedOrder) { TakeQuestAnew(/*withToken*/ true); }

void EntityCustomer::TakeQuestAnew(bool withToken) {
    StopTimer();
    StopMoving();
    // Otherwise the rest of a wait would make CanTakeQuest refuse the order. The token below must
    // also be there before the state changes, as OnStateChanged asks the same question.
    nextTimer = 0;
    SetClickable(true);
    if (withToken && CustomerSpawner::CurrentQuestPool() <= 0) CustomerSpawner::SetCurrentQuestPool(1);
    CancelQuest();
    // Asks the base, because his own CanMove is false in ATTACK as well: one who was held by a
    // script but can walk by now would be put into ATTACK again instead of QUEST.
    const bool isHeldStill = !Base::CanMove();
    StateChange(isHeldStill ? EntityState::ATTACK : EntityState::QUEST);
}

void EntityCustomer::CompleteQuest(bool isCanceled) {
    // The new wait must be set before the position is freed. Freeing raises the pool's event, and
    // GiveQuests would otherwise call the same customer straight back in.
    StartTimer(true);
    Base::CompleteQuest(isCanceled);
    CustomerSpawner::FreePosition(*this, false);
    // One who was held by a script stays where he is; the others walk out. Both states stop the
    // queued timer if he has a view, but nextTimer is kept for later.
    StateChange(CurrentEntityState() == EntityState::ATTACK ? EntityState::IDLE : EntityState::MOVE_OUT);
}

void EntityCustomer::StartTimer(bool reset) {
    if (reset) ResetTimer();
    // After TakeQuestAnew has set it to 0 nothing is queued, and he depends on the pool to call
    // him.
    if (nextTimer <= 0) return;
    auto isOver = std::make_shared<Delay::ConditionTime>(nextTimer, QuestWaitTime());
    // Queued under his own pointer, by which StopTimer removes it again.
    Delay::CallInQueue(this, {this, [this] { OnTimer(); }}, Delay::Conditions{isOver});
}

void EntityCustomer::ResetTimer() { nextTimer = Clocks::Time() + QuestWaitTime(); }
void EntityCustomer::StopTimer() { Delay::RemoveQueue(this); }

void EntityCustomer::OnTimer() {
    // This may run before the wait is over, when QuestRequired unlocks. Then the wait ends now: at
    // 1000, a nextTimer of 1040 becomes 1000, while 990 stays as it is.
    nextTimer = std::min(nextTimer, Clocks::Time());
    if (Controller()->IsLoading()) return Delay::CallInQueueLate({this, [this] { OnTimer(); }}, this, 1);
    StateChange(EntityState::MOVE_IN);
    ViewObjectCreate();
    // Turned away, he would ask again at once, and for ever. The pool calls him when it has something for him.
    if (CurrentEntityState() == EntityState::AWAY && nextTimer <= Clocks::Time()) StopTimer();
}

// His states

EntityState EntityCustomer::OnStateChanged(EntityState asked) {
    // Without a view nothing is checked here. ViewObjectInstantiate looks at MOVE_IN again when
    // the view is to be made.
    if (!ViewObject()) return asked;
    EntityState taken = Base::OnStateChanged(asked);
    if (taken == EntityState::NONE) {
        // Where the base leaves the choice open, a view that is just being made starts at its
        // goal, while one already in town walks there.
        if (Quest() || CanTakeQuest()) return IsInitializing() ? EntityState::QUEST : EntityState::MOVE_IN;
        return IsInitializing() ? EntityState::AWAY : EntityState::MOVE_OUT_SAD;
    }
    const bool comes = taken == EntityState::QUEST || taken == EntityState::MOVE_IN;
    if (!comes || CustomerSpawner::IsActive(*this) || CanTakeQuest()) return taken;
    // He may not come, having no position and no right to one. If he is still out of town he stays
    // there, otherwise he leaves without an order.
    return CurrentEntityState() == EntityState::AWAY ? EntityState::AWAY : EntityState::MOVE_OUT_SAD;
}

void EntityCustomer::OnAfterStateChanged(EntityState previous, EntityState taken) {
    // The wait for the next visit must be queued for an unseen customer too, so AWAY passes here.
    if (!ViewObject() && taken != EntityState::AWAY) return;
    switch (taken) {
    case EntityState::IDLE:
    case EntityState::STATIC: return StandStill();
    case EntityState::MOVE:
    case EntityState::QUEST: return WaitAtCounter(previous);
    case EntityState::ATTACK: return TakeScriptedOrder();
    case EntityState::AWAY: return GoAway();
    case EntityState::MOVE_IN: return WalkIn();
    case EntityState::MOVE_OUT:
    case EntityState::MOVE_OUT_SAD: return WalkOut(previous, taken);
    default: return;
    }
}

void EntityCustomer::StandStill() {
    StopTimer();
    CancelQuest();
    SetClickable(true);
    EnabledLocalAvoidance(false);
    StopMoving();
}

void EntityCustomer::TakeScriptedOrder() {
    // This cancels the former order, so it has to come before the new one is set.
    StandStill();
    SetQuest(OrderBook().AddQuest(Generator()));
    // Free of a token. Neither his wait nor the room at the counter is asked about first, unlike
    // in GenerateQuest.
    CustomerSpawner::TakePosition(*this, true);
    OnArrived(*this);
    RemindOfQuest();
}

void EntityCustomer::WaitAtCounter(EntityState previous) {
    StopTimer();
    // An order restored by Deserialize is kept; a new one is made for those who come without.
    if (!Quest()) GenerateQuest();
    SetClickable(true);
    EnabledLocalAvoidance(true);
    if (!questPath.IsEmtpy()) {
        // A view that is just being made is put straight onto one of the least used waypoints;
        // otherwise, or if there is none, he walks.
        UnitPathPosition* free = IsInitializing() ? ExList::GetRandom(questPath.GetLeastUsers()).Get() : nullptr;
        free ? PlaceAt(questPath, *free) : Wander(questPath);
    }
    // Bell and greeting belong to an arrival: from MOVE_IN to QUEST they come, from MOVE to QUEST
    // they don't.
    if (previous != EntityState::AWAY && previous != EntityState::MOVE_IN && !IsInitializing()) return;
    AudioController::Play("bell");
    OnArrived(*this);
}

void EntityCustomer::GoAway() {
    // Keeps the time that CompleteQuest set, so the walk out counts as part of the wait: an order
    // that ended at 1000 with a wait of 75 and a walk of 20 seconds leaves 55. It stands before
    // the check for a view, as the unseen need it too.
    StartTimer(false);
    CancelQuest();
    if (!ViewObject()) return;
    if (UnitPathPosition* place = IsInitializing() ? walkPath.GetRandom() : nullptr) {
        if (AwayInvisible) SetViewObjectWorldPosition(place->GetRandomPoint());
        else PlaceAt(walkPath, *place);
    }
    if (!AwayInvisible) return;
    // The puff is for a view that was seen to vanish, not for one that is dropped while it is
    // being made.
    const bool wasSeen = !IsInitializing();
    ViewObjectDestroy();
    if (wasSeen) PlayPuff();
}

void EntityCustomer::WalkIn() {
    if (IsInitializing()) PlayPuff();
    // The position is taken when he sets out, not when he arrives, so nobody else can be given it
    // while he walks.
    CustomerSpawner::TakePosition(*this, false);
    StopTimer();
    SetClickable(false);
    EnabledLocalAvoidance(false);
    Wander(questPath);
}

void EntityCustomer::WalkOut(EntityState previous, EntityState taken) {
    StopTimer();
    CancelQuest();
    SetClickable(false);
    EnabledLocalAvoidance(false);
    // PlayHappy sends him on by itself: its routine ends with StartMoving, which picks walkPath
    // for MOVE_OUT.
    if (previous == EntityState::QUEST && taken == EntityState::MOVE_OUT) PlayHappy();
    else Wander(walkPath);
}

void EntityCustomer::SetClickable(bool clickable) {
    if (clickable) map->IsClickableReset(this);
    else map->IsClickableSet(this, false, CustomerClickPriority);
}

void EntityCustomer::PlayPuff() const { Effects::Play(Position() + Vector3(0, map->MapSize().y / 2, 0)); }

// Walking

void EntityCustomer::SetPath(const UnitPath& counter, const UnitPath& walking) {
    questPath = counter;
    walkPath = walking;
}

bool EntityCustomer::CanMove() const { return Base::CanMove() && CurrentEntityState() != EntityState::ATTACK; }

void EntityCustomer::Wander(const UnitPath& path) {
    // The unit is given the path's address, so pass a member such as questPath, not a temporary.
    if (unit) unit->MoveAround(&path, nullptr);
}

void EntityCustomer::PlaceAt(const UnitPath& path, UnitPathPosition& waypoint) {
    SetViewObjectWorldPosition(waypoint.GetRandomPoint());
    if (!unit) return;
    unit->MoveAround(&path, &waypoint);
    unit->SetUsedPoint(&waypoint);
}

void EntityCustomer::StartMoving() {
    // A unit already under way is left alone, so this can be called at any time to resume the walk
    // that fits the state.
    if (!unit || unit->IsMoving() || !CanMove()) return;
    switch (CurrentEntityState()) {
    case EntityState::AWAY:
    case EntityState::MOVE_OUT:
    case EntityState::MOVE_OUT_SAD: return Wander(walkPath);
    case EntityState::QUEST:
    case EntityState::MOVE_IN: return Wander(questPath);
    default: return;
    }
}

void EntityCustomer::OnStop(Unit& stopped) {
    const EntityState state = CurrentEntityState();
    if (state == EntityState::MOVE_IN) {
        // A stop elsewhere on the way changes nothing; he has arrived when he stands within one of
        // the path's places. The same holds for the way out below.
        if (questPath.GetOverlapping(Position())) StateChange(EntityState::QUEST);
    } else if (state == EntityState::MOVE_OUT || state == EntityState::MOVE_OUT_SAD) {
        if (walkPath.GetOverlapping(Position())) StateChange(EntityState::AWAY);
    }
    if (!CanMove()) StopMoving();
    Base::OnStop(stopped);
}

void EntityCustomer::EnabledLocalAvoidance(bool enabled) {
    if (auto* walker = dynamic_cast<TownUnit*>(GetUnit())) walker->SetLocalAvoidaneDisabled(!enabled);
}

void EntityCustomer::PlayHello() { PlayState("Hello"); }
void EntityCustomer::PlayHappy() { PlayState("Happy"); }

void EntityCustomer::PlayState(std::string_view state) {
    if (!ViewObject() || !ViewGameObject()->IsActiveInScene()) return;
    ViewObject()->StartRoutine(stateRoutine, PlayStateAndGo(std::string(state)));
}

// The name is taken by value, because the routine goes on after the caller's string view may be
// gone.
Routine EntityCustomer::PlayStateAndGo(std::string state) {
    co_await NextFrame();
    StopMoving();
    co_await NextFrame();
    if (anim) anim->SwitchToState(state);
    co_await NextFrame();
    // Read a frame after the switch, to measure the new animation. He stays for the rest of this
    // pass and two more: with 0.5 seconds left of 1.5, that is 3.5 seconds.
    if (anim) co_await Seconds(anim->TimeTillAnimationEnd() + 2 * anim->AnimationLength());
    StartMoving();
}

// The view

SceneObject* EntityCustomer::ViewObjectInstantiate(EntityData& kind) {
    if (GetPlayer() != Player::Active() || !IsShowAllowed()) return nullptr;
    // MOVE_IN was noted without a check while he had no view, so it is checked here. Going AWAY
    // queues the timer again, which is then removed so that he waits for the pool's call.
    if (AwayInvisible && CurrentEntityState() == EntityState::MOVE_IN && !CanTakeQuest()) {
        StateChange(EntityState::AWAY);
        StopTimer();
    }
    if (AwayInvisible && CurrentEntityState() == EntityState::AWAY) return nullptr;
    return Base::ViewObjectInstantiate(kind);
}

void EntityCustomer::OnViewDisable() {
    // A view that stays behind would go on with it, after he is gone.
    stateRoutine.Stop();
    Base::OnViewDisable();
    // A position does not outlast the view. While everything is cleared it is left alone, as
    // freeing it would raise the pool's event and run GiveQuests in the midst of it.
    if (!isClearing) CustomerSpawner::FreePosition(*this, false);
}

// Saving

JsonObject EntityCustomer::Serialize() {
    JsonObject json = Base::Serialize();
    // A wait that is over is not saved; Deserialize takes a missing time as now.
    if (nextTimer >= Clocks::Time()) json.Set("nxt", nextTimer);
    return json;
}

void EntityCustomer::Deserialize(const JsonObject& json) {
    auto asksFor = [](const Item& task) { return bool(task); };
    if (JsonObject saved = json.GetObject("qst")) {
        SharedOrder order = OrderBook().AddQuest(saved);
        const bool asks = order && order->IsValid() && std::ranges::any_of(order->Tasks, asksFor);
        // AddQuest has already entered the order in the book, so one that asks for nothing must be
        // taken out by a rejection, not just ignored.
        if (order && !asks) OrderBook().QuestReject(order);
        SetQuest(asks ? order : nullptr);
    }
    JsonObject rest = json;
    rest.Remove("qst");  // or the base would restore it again

    const int64_t now = Clocks::Time();
    nextTimer = now;
    if (!Quest()) {
        // No longer than a wait that begins now, also when the device's clock was set back.
        nextTimer = json.GetWithin("nxt", now, 0, now + QuestWaitTime());
    } else if (CustomerSpawner::CanTakePosition(*this, true)) {
        // For free, or each loading of the same order would cost another token.
        CustomerSpawner::TakePosition(*this, true);
    } else {
        // With no room left at the counter the restored order is given up, since an order without
        // a position would not count as waiting.
        CancelQuest();
        SetQuest(nullptr);
    }
    Base::Deserialize(rest);
}
