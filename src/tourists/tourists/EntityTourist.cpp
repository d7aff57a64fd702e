/*
 * Moves a tourist between strolling, visiting an attraction and going home. TakeQuest books a
 * place and fetches an order, Arrive removes his view at the entrance, StartJob begins the paid
 * stay, and OnJobFinished ticks off the request, frees the place and sends him strolling again.
 * currentTarget serves both as the goal of a stroll and as the booked attraction; holding an order
 * tells the two apart. No view can be created while he has an order or a running job, so both must
 * be gone before he can show himself again. When all his requests are complete, a tap takes the
 * present and he leaves.
 */
#include "tourists/tourists/EntityTourist.h"

#include "camera/bubbles/BubbleNode.h"
#include "core/language/Language.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "presentation/effects/Effects.h"
#include "quests/orders/QuestHelper.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/BubblePresent.h"
#include "tourists/tourists/EntityAttraction.h"
#include "tourists/tourists/EntityTouristController.h"
#include "town/units/Unit.h"
#include "town/units/UnitAppearance.h"
#include "ui/requests/GUIController.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityTourist)

EntityTouristController* EntityTourist::Owner() const { return owner; }
void EntityTourist::SetTouristController(EntityTouristController* value) { owner = value; }
ITouristSpot* EntityTourist::CurrentSpot() const { return currentTarget; }
EntityBase* EntityTourist::CurrentTarget() const { return dynamic_cast<EntityBase*>(currentTarget.Get()); }
std::string EntityTourist::Name() const { return Language::Get(GetEntityData().Name()); }

bool EntityTourist::IsPresentReady() const {
    // all_of is true for an empty list, so without the first test a tourist who asked for nothing
    // would have a present ready.
    return !requests.empty() && std::ranges::all_of(requests, &Request::IsComplete);
}

void EntityTourist::Init() {
    job = GetData<ComponentJobQueueData>();
    auto* onMap = GetData<ComponentMapObjectData>();
    if (!job || !onMap)
        throw std::runtime_error(Format("The tourist {0} needs a map component and a queue", Base::Name()));
    job->OnProduceFinish.Add<&EntityTourist::OnJobFinished>(this);
    // The order book isn't his own, so OnDestroy has to take this handler off again.
    OrderBook().OnQuestReject.Add<&EntityTourist::OnOrderRejected>(this);
    onMap->OnSelectFirst.Add<&EntityTourist::OnTap>(this);
    Base::Init();
    SetTemporary(false);
}

void EntityTourist::OnDestroy(bool isClearing) {
    OrderBook().OnQuestReject.Remove<&EntityTourist::OnOrderRejected>(this);
    FreeCurrentTarget();
    Base::OnDestroy(isClearing);
}

// What he wishes

void EntityTourist::Start() {
    Base::Start();
    // Requests that he already has are kept; only an empty list is drawn.
    if (requests.empty() && owner) AskForTargets();
}

// Each drawn kind leaves the list, so he never asks for one twice. If 3 are asked and only 2 kinds
// are possible, he gets 2 requests.
void EntityTourist::AskForTargets() {
    std::vector<EntityData*> targets = owner->GetPossibleTargets();
    while (std::ssize(requests) < owner->TouristTasksAsked && !targets.empty()) {
        auto drawn = targets.begin() + Random::Range(0, int(targets.size()));
        requests.push_back({*drawn});
        targets.erase(drawn);
    }
}

// The attraction may have gone while he was inside: then his order tells which kind had given it.
EntityTourist::Request* EntityTourist::VisitedRequest() {
    const EntityBase* visited = CurrentTarget();
    auto isVisited = [&](const Request& request) {
        if (visited) return request.Target == &visited->GetEntityData();
        return !request.IsComplete && Quest() && EntityAttraction::GivesOrder(*request.Target, *Quest());
    };
    auto found = std::ranges::find_if(requests, isVisited);
    // Null when he visited something he hadn't asked for; the visit then completes no request. The
    // pointer leads into requests and holds only until that list changes.
    return found == requests.end() ? nullptr : &*found;
}

// Visits

bool EntityTourist::OnTap(bool isOwn) {
    if (!isOwn) return false;
    // While he is in some state or holds an order, the tap ends here, so no present is taken in
    // the middle of a visit.
    if (CurrentEntityState() != EntityState::NONE || Quest()) return true;
    if (!IsPresentReady()) return false;
    TakePresent();
    return true;
}

void EntityTourist::TakeQuest(ITouristTarget* target) {
    auto* spot = dynamic_cast<ITouristSpot*>(target);
    // It has to be a spot as well as a target, since the centre keeps its bookings by spot.
    if (!spot || IsPresentReady() || !owner) return;
    // A stroll that went on would drop the new order on its next start and choose other goals.
    walkRoutine.Stop();
    // The stop must find nothing to enter.
    currentTarget = nullptr;
    StopMoving();
    currentTarget = spot;
    owner->TouristBook(*this, *spot);
    DropQuest();
    // The order has to be set before he is sent, because TrySendToQuest refuses to go without one.
    SetQuest(target->GetTask());
    // Without an order nobody would ever let him out again.
    if (!TrySendToQuest(false)) {
        FreeCurrentTarget();
        WalkAround();
    }
}

// True means that he is on his way or there, not that he has arrived. The instant way moves both
// the view and the unit, and then goes through the same Arrive as a walk does.
bool EntityTourist::TrySendToQuest(bool instant) {
    if (!currentTarget || !Quest()) return false;
    walkRoutine.Stop();
    Vector3 place = currentTarget->GetTargetPosition();
    if (!instant) {
        WalkTo(place);
        return true;
    }
    SetViewObjectWorldPosition(place);
    if (unit) unit->Move(place);
    Arrive();
    OnArrived(*this);
    return true;
}

void EntityTourist::WalkTo(Vector3 point) {
    // When Move returns false he arrives at once, instead of waiting for a stop. Without a unit
    // nothing happens.
    if (unit && !unit->Move(point)) Arrive();
}

// Of a walk's two events the last one counts, and none when he only turns to another place.
void EntityTourist::OnStop(Unit& stopped) {
    if (!stopped.IsMoving() && stopped.LastStop() == Unit::StopCause::Over) Arrive();
}

void EntityTourist::Arrive() {
    if (!ViewObject() || !unit) return;
    Base::OnStop(*unit);
    // The base handler may have taken the view away, so the unit is tested again.
    if (!unit) return;
    // A tourist on his way home is destroyed, and one with an order vanishes into the attraction.
    // A stroller just stands there, and Stroll goes on with him.
    if (IsGoingHome()) {
        Effects::Play(Position());
        Destroy();
    } else if (!unit->IsPaused() && Quest() && currentTarget) {
        Effects::Play(Position());
        ViewObjectDestroy();
    }
}

// Needs both a booked attraction and an order, and throws otherwise. A second call while the stay
// runs does nothing.
void EntityTourist::StartJob() {
    auto* target = dynamic_cast<ITouristTarget*>(currentTarget.Get());
    if (!target || !Quest()) throw std::logic_error(Format("{0} is at no attraction", LogName()));
    if (job->GotJob()) return;
    job->AddJob(target->GetCooldown());
    OrderBook().SetPaid(Quest());
    // He may be paid for while he is still walking; then he goes in from where he is. The job
    // already runs when the event fires, so the attraction counts him as inside.
    ViewObjectDestroy();
    OnGlobalTimerStarted(*this);
}

void EntityTourist::OnJobFinished() {
    // The exit is read now, because the target is freed below. If the attraction has gone he comes
    // out at the centre's entrance, and without a centre where he is.
    Vector3 exit = currentTarget ? currentTarget->GetTargetPosition() : owner ? owner->PreEntrancePoint() : Position();
    // A friend's tourist pays the friend, at his home.
    if (Player::IsCurrent(GetPlayer())) TryCompleteQuest();
    else CompleteQuest(false);
    // Only after completing, since VisitedRequest and RewardSource still read currentTarget.
    FreeCurrentTarget();
    // The position is set before the view is created, so that he appears at the exit.
    SetViewObjectWorldPosition(exit);
    ViewObjectCreate();
    OnTimerComplete();
    OnGlobalTimerComplete(*this);
    RefreshBubble();
    WalkAround();
}

void EntityTourist::CompleteQuest(bool isCanceled) {
    // The request is looked up before the base completes the order, because VisitedRequest may
    // need that order. A cancelled visit ticks nothing off, and he still wishes for it.
    if (Request* request = isCanceled ? nullptr : VisitedRequest()) request->IsComplete = true;
    Base::CompleteQuest(isCanceled);
}

SceneObject* EntityTourist::RewardSource() const {
    // Inside he has no view of his own, so the reward comes from the building.
    SceneObject* place = currentTarget ? currentTarget->ViewGameObject() : nullptr;
    return place ? place : Base::RewardSource();
}

// He lets go of it at once, whoever cancelled it: it would keep him from being seen, and be cancelled again.
void EntityTourist::OnOrderRejected(const SharedOrder& rejected) {
    // The event comes for any order in the book, so he acts only on his own.
    if (!rejected || rejected != Quest()) return;
    SetQuest(nullptr);
    // The attraction may have been moved while he was inside.
    if (!ViewObject() && currentTarget) SetViewObjectWorldPosition(currentTarget->GetTargetPosition());
    FreeCurrentTarget();
    WalkAround();
}

// The order is let go before it is cancelled, so OnOrderRejected no longer recognises it.
// Otherwise TakeQuest would lose the place it has just booked, and he would start strolling.
void EntityTourist::DropQuest() {
    SharedOrder held = Quest();
    if (!held) return;
    SetQuest(nullptr);
    OrderBook().QuestCancel(held);
}

void EntityTourist::LoseTarget() {
    // The centre has already erased the booking when it calls this, so there is nothing to free.
    currentTarget = nullptr;
    if (!ViewObject() && owner) SetViewObjectWorldPosition(owner->PreEntrancePoint());
    // What is paid is still waited for.
    if (!job->GotJob()) CancelQuest();
}

// Also clears the goal of a stroll, which was never booked; TouristFree ignores a tourist without
// a booking.
void EntityTourist::FreeCurrentTarget() {
    if (!owner || !currentTarget) return;
    owner->TouristFree(*this);
    currentTarget = nullptr;
}

void EntityTourist::OnTargetDragged(IMapObject* dragged) {
    if (dragged && currentTarget && currentTarget->ViewGameObject() == &dragged->GetSceneObject())
        WalkTo(currentTarget->GetTargetPosition());
}

// Strolling

void EntityTourist::WalkAround() {
    // This gives no view while he has an order or a running job, and then there is no unit to
    // stroll with.
    ViewObjectCreate();
    if (!unit) return;
    unit->Stop();
    if (ViewObject()) ViewObject()->StartRoutine(walkRoutine, Stroll());
}

Routine EntityTourist::Stroll() {
    constexpr float shortestRest = 3, longestRest = 6;
    co_await NextFrame();
    // A stroll ends any order that is left, so whoever gives him one has to stop walkRoutine
    // first.
    DropQuest();
    // When his view is created anew on the way home, he goes on towards the exit instead of
    // strolling.
    if (IsGoingHome() && owner) {
        WalkTo(owner->PreEntrancePoint());
        co_return;
    }
    while (unit) {
        while (unit && unit->IsPaused()) co_await NextFrame();
        // A stroll goal isn't booked and takes nobody's place.
        if (!currentTarget && owner) currentTarget = owner->GetRandomSpot(*this, nullptr);
        if (currentTarget) WalkTo(currentTarget->GetTargetNearPosition());
        do co_await NextFrame();
        while (unit && unit->IsMoving());
        co_await Seconds(Random::Range(shortestRest, longestRest));
        // An animation that is still playing may end before he walks on.
        if (unit && unit->Appearance()) co_await Seconds(unit->Appearance()->CurrentAnimationTimeLeft());
        // Cleared so that the next round draws again; the same spot may come up twice.
        currentTarget = nullptr;
    }
}

void EntityTourist::StartMoving() {
    TrySendToQuest(false);
    Base::StartMoving();
}

EntityState EntityTourist::OnStateChanged(EntityState asked) {
    // Going idle while he is visible breaks off the visit. IsInitializing is tested so that
    // loading doesn't cancel the order.
    if (asked == EntityState::IDLE && ViewObject() && !IsInitializing()) {
        StopMoving();
        CancelQuest();
        FreeCurrentTarget();
    }
    return Base::OnStateChanged(asked);
}

// The present

void EntityTourist::RefreshBubble() {
    if (!Player::IsCurrent(GetPlayer())) return;
    BubbleNode* anchor = GetBubbleNode();
    if (!IsPresentReady()) {
        if (present && anchor) Bubbles::Hide(anchor);
        present = nullptr;
    } else if (!present && anchor) {
        present = Bubbles::BPrefab<BubblePresent>();
        if (!present) return;
        Bubbles::ShowCustom(anchor, {present.Get()});
        anchor->GetObject().SetActive(true);
    }
}

void EntityTourist::TakePresent() {
    if (!IsPresentReady() || !owner) return;
    SharedOrder contents = OrderBook().AddQuest(TaskDatabase::Instance()[owner->PresentGenerator]);
    if (!contents) return;
    ItemList items = QuestHelper::ToItems(contents->Tasks);
    PlayerItems& storages = *PlayerItems::Get(GetPlayer());

    // From here the effects are held back until the bubble can show them, so each way out has to
    // call EffectDelayEnd.
    PlayerItems::EffectDelayBegin();
    if (!storages.AddItems(items, ViewGameObject(), ProcessMethod::Reject)) {
        PlayerItems::EffectDelayEnd();
        // With no room in the storages the order for the contents is withdrawn, but his requests
        // stay complete, so he can be tapped again later.
        OrderBook().QuestCancel(contents);
        return storages.StorageRequestUpgrade(items);
    }
    OrderBook().QuestComplete(contents);
    OnPresentTaken(*this);
    PlayerItems::EffectStack gains = PlayerItems::EffectDelayEnd();
    if (present) present->ShowEffect(std::move(gains));
    else PlayerItems::EffectDelayExecute(std::move(gains));
    // Comes last, as it may destroy him.
    Leave(false);
}

void EntityTourist::Leave(bool askConfirmation) {
    if (askConfirmation) {
        GUIController::ShowDialog(Name(),
                                  {GUIController::AddTextLabel(Language::Get("send_home")),
                                   GUIController::AddButtonRed(Language::Get("ok"), {this, [this] { Leave(false); }}),
                                   GUIController::AddButtonBlue(Language::Get("Cancel"))});
        return;
    }
    CancelQuest();
    if (EntityTouristController::Current() && owner) {
        owner->TouristFree(*this);
        currentTarget = nullptr;
        if (ViewObject() && unit) {
            walkRoutine.Stop();
            unit->Stop();
            SetTemporary(true);
            // The state has to be set before WalkTo: if Move returns false, Arrive runs at once
            // and must already see that he is going home.
            StateChange(GoingHome);
            return WalkTo(owner->PreEntrancePoint());
        }
    }
    // Without a view, or without a centre to walk to, he is gone at once.
    Destroy();
}

// The view

SceneObject* EntityTourist::ViewObjectInstantiate(EntityData& kind) {
    // This only bars a new view. One who gets his order while strolling keeps his until he
    // arrives.
    return Quest() || job->GotJob() ? nullptr : Base::ViewObjectInstantiate(kind);
}

void EntityTourist::OnViewEnable() {
    Base::OnViewEnable();
    // An order that is still open is taken up first; only without one does he stroll.
    if (!TrySendToQuest(false)) WalkAround();
    ::Map::OnDragFinalize.AddOnce<&EntityTourist::OnTargetDragged>(this);
    RefreshBubble();
}

void EntityTourist::OnViewDisable() {
    Base::OnViewDisable();
    walkRoutine.Stop();
    ::Map::OnDragFinalize.Remove<&EntityTourist::OnTargetDragged>(this);
    present = nullptr;
}

// Saving

JsonObject EntityTourist::Serialize() {
    JsonObject json = Base::Serialize();
    JsonArray saved;
    for (const Request& request : requests)
        if (request.Target) saved.Add(JsonObject{{"t", request.Target->id}, {"c", request.IsComplete}});
    if (!requests.empty()) json.Set("r", saved);
    if (const EntityBase* target = CurrentTarget()) json.Set("trg", target->ID());
    return json;
}

void EntityTourist::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    bool isBusy = CurrentEntityState() == EntityState::PRODUCE || CurrentEntityState() == EntityState::MOVE;
    // A state saved as busy with no job behind it would have nothing to end it, so it is reset.
    if (isBusy && !job->GotJob()) StateReset();
    ReadRequests(json.GetArray("r"));
}

void EntityTourist::ReadRequests(const JsonArray& saved) {
    requests.clear();
    for (const JsonValue& value : saved) {
        if (!value.IsObject()) continue;
        JsonObject request = value.AsObject();
        EntityData* kind = EntityDatabase::Instance()[request.Get("t", -1)];
        if (!kind || !kind->BehavesAs<ITouristTarget>()) continue;
        // Unknown kinds, kinds that are no target any more and repeated ones are dropped: saved
        // ids 4, 4 and 9, with 9 unknown, give one request.
        if (std::ranges::none_of(requests, [&](const Request& other) { return other.Target == kind; }))
            requests.push_back({kind, request.Get("c", false)});
    }
}

void EntityTourist::AfterDeserialize(const JsonObject& json) {
    Base::AfterDeserialize(json);
    if (json.Has("trg")) {
        if (owner) owner->TouristFree(*this);
        EntityBase* saved = Controller()->GetEntityByID(json.Get("trg", EntityID(0)));
        currentTarget = dynamic_cast<ITouristSpot*>(saved);
    }
    // Without an order the target was only the goal of a stroll, and is not booked.
    if (!Quest()) return;
    if (!dynamic_cast<ITouristTarget*>(currentTarget.Get())) {
        currentTarget = nullptr;
        if (owner) SetViewObjectWorldPosition(owner->PreEntrancePoint());
        // A paid stay runs on without its attraction, and OnJobFinished lets him out at the
        // centre. An unpaid order can't be fulfilled and is dropped.
        if (!job->GotJob()) DropQuest();
    } else if (owner) {
        // The centre doesn't save its bookings, so each tourist books again here.
        owner->TouristBook(*this, *currentTarget);
    }
}
