#include "entities/characters/EntityCitizen.h"

#include "camera/GroundGeometry.h"
#include "camera/InputRestrictions.h"
#include "core/collections/ExList.h"
#include "core/time/Clocks.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/ui/GraphicRaycaster.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "state/entities/PlayerEntities.h"
#include "town/units/TownUnit.h"
#include "town/units/UnitAppearance.h"
#include "ui/pointers/FloatingGUI.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(EntityCitizen, generators, possibleCategories, joyAnims)

namespace {

constexpr uint8_t CitizenClickPriority = 5;
constexpr float JoySeconds = 5, ShortestStay = 9, LongestStay = 20;
constexpr int TriesToMove = 3;
constexpr double SecondsToMissHim = 3;  // at his pace he is still close by

float PauseAfter(const UnitAppearance& appearance, std::string_view idleState) {
    const auto& states = appearance.IdleAnimationStates();
    auto found = std::ranges::find(states, idleState, &UnitPath::AnimationState::Value);
    return found == states.end() ? 0 : found->DurationOffset;
}

bool IsViewOf(const EntityBase* entity, const IMapObject* object) {
    return entity && object && entity->ViewGameObject() == &object->GetSceneObject();
}

// Where goods wait, the tap is theirs.
bool IsIdleBuilding(const SceneObject& tapped) {
    const auto* object = tapped.GetComponent<MapObject>();
    const auto* queue = object && object->Entity() ? object->Entity()->GetData<ComponentJobQueueData>() : nullptr;
    return object && !object->IsDynamic() && !(queue && queue->GotDrop());
}

// Its map component, when that names an entrance.
const ComponentMapObjectData* EntranceOf(const EntityBase* building) {
    auto* onMap = building ? building->GetData<ComponentMapObjectData>() : nullptr;
    return onMap && onMap->GotEntrance() ? onMap : nullptr;
}

}

void EntityCitizen::Install() {
    Player::OnBeforeLoad.AddOnce<&EntityCitizen::OnBeforeLoad>();
    Player::OnLoaded.AddOnce<&EntityCitizen::OnPlayerLoaded>();
}

void EntityCitizen::OnBeforeLoad() {
    nextTimer = 0;
    timer.Stop();
    // When the game is left, entities go without a word.
    std::erase(CurrentCustomers, nullptr);
}

void EntityCitizen::OnPlayerLoaded(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    auto found = PlayerEntities::Get(&player)->GetEntities<EntityCitizen>();
    std::vector<Ref<EntityCitizen>> citizens(found.begin(), found.end());
    for (EntityCitizen* citizen : ExList::Shuffle(citizens))
        if (citizen) citizen->TakeQuest();
}

// His life

void EntityCitizen::Init() {
    Base::Init();
    SetTemporary(true);
    map->IsClickableSet(this, true, CitizenClickPriority);
    Map::OnDragCellProgress.Add<&EntityCitizen::CancelMoving>(this);
    FloatingGUI::OnPoint.Add<&EntityCitizen::OnPointedAt>(this);
    for (int id : generators) generatorKinds.push_back(TaskDatabase::Instance()[id]);
}

void EntityCitizen::Start() {
    Base::Start();
    // A view has done so already, but he may have been denied one.
    if (IsTemporary() && CurrentEntityState() == EntityState::NONE) StateReset();
    TakeQuest();
}

void EntityCitizen::OnDestroy(bool isClearing) {
    isGoingAway = true;
    moveOutTimer.Stop();
    std::erase(CurrentCustomers, this);
    Base::OnDestroy(isClearing);
}

// The bubble, the order window and scripts all ask for QUEST.
EntityState EntityCitizen::OnStateChanged(EntityState asked) {
    return asked == EntityState::NONE && IsTemporary() ? EntityState::QUEST : asked;
}

void EntityCitizen::OnAfterStateChanged(EntityState, EntityState taken) {
    if (!ViewObject() || IsInitializing()) return;
    if (taken == EntityState::IDLE) {
        DisapplyOnStop();
        StopMoving();
        TryRejectQuest();
    } else {
        StartMoving(nullptr);
        if (GetPlayer()->Loaded()) TakeQuest();
    }
}

SceneObject* EntityCitizen::ViewObjectInstantiate(EntityData& kind) {
    // Whoever wants to see him: he comes out by the door.
    if (moveOutTimer) SetViewObjectPosition(WayOut());
    SceneObject* object = Base::ViewObjectInstantiate(kind);
    ApplyOnStop();
    return object;
}

void EntityCitizen::OnViewEnable() {
    Base::OnViewEnable();
    moveOutTimer.Stop();
    StartMoving(nullptr);
    if (SceneObject* object = ViewGameObject()) object->SetLayer(LayersManager::clickerLayer);
    InputRestrictions::ClickTransfer.AddOnce<&EntityCitizen::PassTapOn>(this);
}

// Who asks for nothing, and has no tap of his own, only greets: the tap was meant for the building that he walks past.
void EntityCitizen::PassTapOn(SceneObject*& tapped, bool isLongPress) {
    if (isLongPress) return;
    if (Quest()) return TakeLateTap(tapped);
    if (!map->OnSelectFirst.IsEmpty() || tapped != ViewGameObject()) return;
    SceneObject* behind = Map::GetScreenPointMapObject();
    if (behind && InputRestrictions::IsClickAllowed(*behind)) tapped = behind;
}

// The player read his wish, and he set out before the finger came down.
void EntityCitizen::TakeLateTap(SceneObject*& tapped) const {
    const bool isGuided =
        InputRestrictions::IsRestricted(InputRestrictions::Restrictions::Clicks) || FloatingGUI::PointsAt(*tapped);
    if (!isGuided && IsIdleBuilding(*tapped) && HasJustLeft(Input::PointerPosition())) tapped = ViewGameObject();
}

// From his feet to the top of his bubble.
bool EntityCitizen::HasJustLeft(Vector2 screenPoint) const {
    const Camera* camera = GroundGeometry::GetCamera();
    if (!camera || Clock::Now() > missedUntil) return false;
    const Vector2 offset = screenPoint - Vector2(camera->WorldToScreen(leftFrom));
    const float finger = GraphicRaycaster::FingerSize();
    return std::abs(offset.x) < finger / 2 && offset.y > -finger / 4 && offset.y < finger * 2;
}

void EntityCitizen::OnViewDisable() {
    missedUntil = 0;
    InputRestrictions::ClickTransfer.Remove<&EntityCitizen::PassTapOn>(this);
    // A view that stays behind would go on with it, after he is gone.
    pauseRoutine.Stop();
    retryRoutine.Stop();
    reminding.Stop();
    ViewGameObject()->SetLayer(LayersManager::clickableLayer);
    Base::OnViewDisable();
}

// Orders

int EntityCitizen::QuestWaitTime() {
    return TruncateTo(Tasks::Current()->QuestWaitTime.Evaluate({{"L", Player::Current()->Level()}}));
}

void EntityCitizen::StartTimer() {
    if (nextTimer <= 0) nextTimer = Clocks::Time() + QuestWaitTime();
    if (!timer) Player::Current()->StartRoutine(timer, RunTimer());
}

Routine EntityCitizen::RunTimer() {
    for (;; co_await NextFrame()) {
        for (; Clocks::Time() < nextTimer; co_await Seconds(1)) nextTimer = Clocks::Bounded(nextTimer, QuestWaitTime());
        auto free = PlayerEntities::Current()->GetEntities<EntityCitizen>(&EntityCitizen::CanTakeQuest).ToVector();
        if (!free.empty()) ExList::GetRandom(free)->TakeQuest();
        if (free.empty() || CurrentCustomers.size() >= MaxCustomers) break;
        nextTimer += QuestWaitTime();
    }
    nextTimer = 0;
}

TaskData* EntityCitizen::MainGenerator() const { return ExList::First(generatorKinds); }

bool EntityCitizen::CanTakeQuest() const {
    if (CurrentEntityState() == EntityState::IDLE || Quest() || isGoingAway) return false;
    return CurrentCustomers.size() < MaxCustomers && !ExList::Contains(CurrentCustomers, this) &&
           Player::IsCurrent(GetPlayer());
}

SharedOrder EntityCitizen::MakeQuest() { return Tasks::Current()->AddQuest(MainGenerator()); }

// Those who hear of the order may take it away again.
void EntityCitizen::HoldNewQuest(SharedOrder order) {
    SetQuest(std::move(order));
    if (Quest() && !isGoingAway) ExList::AddOnce(CurrentCustomers, this);
}

void EntityCitizen::TakeQuest() {
    if (!CanTakeQuest()) return;
    HoldNewQuest(MakeQuest());
    if (Quest()) RemindOfQuest();
}

void EntityCitizen::GiveQuest(SharedOrder order) {
    if (order != Quest()) {
        CancelQuest();
        SetQuest(nullptr);
    }
    std::erase(CurrentCustomers, this);
    if (order) HoldNewQuest(std::move(order));
    else if (CanTakeQuest()) HoldNewQuest(Tasks::Current()->AddQuest(MainGenerator()));
    RemindOfQuest();
}

void EntityCitizen::CompleteQuest(bool isCanceled) {
    std::erase(CurrentCustomers, this);
    SetQuest(nullptr);
    StartTimer();
    // Whoever was served has a smile over his head already; a refusal he takes with humour. The order window has
    // stopped both.
    if (!isCanceled) return StartMoving();
    if (ViewObject()) ViewObject()->StopAllRoutines();
    PlayJoy();
}

// Where he walks

void EntityCitizen::SetTarget(EntityBase* value) {
    if (target.Get() != value) targetPrevious = std::exchange(target, value);
}

bool EntityCitizen::TargetMatch(const EntityBase& entity) const {
    return ExList::Contains(possibleCategories, entity.GetEntityData().Category());
}

bool EntityCitizen::MayHeadFor(const EntityBase& entity) const {
    const bool isSite = &entity.OwnEntityData() != &entity.GetEntityData();
    return !isSite && TargetMatch(entity) && !IsViewOf(&entity, Map::DraggedObject());
}

// Neither where he was last nor where another is heading or stands, unless that leaves nothing.
void EntityCitizen::ChooseTarget() {
    const auto all = Controller()->GetEntities([&](EntityBase& entity) { return MayHeadFor(entity); }).ToVector();
    auto free = all;
    std::erase(free, Goal());
    for (const EntityCitizen* other : Controller()->GetEntities<EntityCitizen>())
        if (other != this && other->ViewObject()) std::erase(free, other->Goal());
    SetTarget(ExList::GetRandom(free.empty() ? all : free));
}

// A greeting and his joy end with a walk anyway, and aren't cut short.
void EntityCitizen::StartMoving() {
    if (unit && !unit->IsMoving() && !pauseRoutine) StartMoving(target);
}

void EntityCitizen::StartMoving(EntityBase* destination) {
    if (!unit || isGoingAway || CurrentEntityState() == EntityState::IDLE) return;
    retryRoutine.Stop();
    reminding.Stop();
    if (IsPointedAt()) return StandStill();
    bool walks = false;
    for (int tries = 0; tries < TriesToMove && !walks && unit; ++tries) {
        if (destination && tries == 0) SetTarget(destination);
        else ChooseTarget();
        ApplyOnStop();
        walks = WalkToTarget();
    }
    if (!walks && unit) StartRoutine(retryRoutine, RetryLater());
    if (ViewObject()) StartRoutine(reminding, KeepReminding());
}

Routine EntityCitizen::RetryLater() {
    co_await Seconds(1);
    StartMoving(nullptr);
}

// Who is shown to the player waits for the finger, however long it takes to come.
bool EntityCitizen::IsPointedAt() const {
    const SceneObject* view = ViewGameObject();
    return view && FloatingGUI::PointsAt(*view);
}

// Who wishes for nothing would let the player's tap pass, and go inside.
void EntityCitizen::OnPointedAt(const SceneObject& pointedAt) {
    if (&pointedAt != ViewGameObject()) return;
    TakeQuest();
    if (unit && unit->IsMoving() && !pauseRoutine) StandStill();
}

void EntityCitizen::StandStill() {
    StopMoving();
    StartRoutine(reminding, KeepReminding());
    StartRoutine(retryRoutine, WalkOnAfterwards());
}

Routine EntityCitizen::WalkOnAfterwards() {
    while (IsPointedAt()) co_await NextFrame();
    StartMoving(target);
}

Routine EntityCitizen::KeepReminding() {
    constexpr float beforeItGoes = 2.5f;
    for (;; co_await Seconds(beforeItGoes))
        if (Quest()) RemindOfQuest();
}

bool EntityCitizen::WalkToTarget() {
    if (!target) return unit->MoveAround(Position(), {2, 2}, false);
    if (const ComponentMapObjectData* entrance = EntranceOf(target)) {
        if (!GoesInside()) return unit->Move(entrance->PreEntrancePosition());
        return unit->Move(std::array{entrance->PreEntrancePosition(), entrance->EntrancePosition()});
    }
    auto* onMap = target->GetData<ComponentMapObjectData>();
    return unit->Move(!GoesInside() && onMap ? onMap->RandomBorderPosition(false, 0.5f) : target->Position());
}

void EntityCitizen::StopMoving() {
    missedUntil = 0;
    pauseRoutine.Stop();
    retryRoutine.Stop();
    reminding.Stop();
    DisapplyOnStop();
    Base::StopMoving();
}

void EntityCitizen::CancelMoving(IMapObject& dragged, const NodeArea&, bool) {
    if (IsViewOf(target, &dragged)) StartMoving(nullptr);
}

void EntityCitizen::TutorialMoveEnd() {
    if (CurrentEntityState() != EntityState::IDLE) StartMoving(nullptr);
}

// Arriving

// A walk to a target ends with an event of its own; wandering has only legs.
bool EntityCitizen::HasArrived(const Unit& stopped) const {
    if (stopped.IsMoving()) return false;
    return stopped.LastStop() == Unit::StopCause::Over || (stopped.LastStop() == Unit::StopCause::LegEnded && !target);
}

void EntityCitizen::OnStop(Unit& stopped) {
    if (!HasArrived(stopped)) return StepThroughDoor(stopped);
    Base::OnStop(stopped);
    if (GoesInside()) GoInside();
    else GreetHere();
}

// Only from the doorstep: where that is built over, he would walk through the neighbour.
void EntityCitizen::StepThroughDoor(Unit& walker) const {
    constexpr float doorstep = 0.6f;
    auto* routed = dynamic_cast<TownUnit*>(&walker);
    const ComponentMapObjectData* entrance = EntranceOf(target);
    if (routed && entrance && GoesInside() && walker.LastStop() == Unit::StopCause::LegEnded &&
        glm::distance(Position(), entrance->PreEntrancePosition()) < doorstep)
        routed->WalkNextLegStraight();
}

void EntityCitizen::GreetHere() {
    SetTarget(nullptr);
    const UnitAppearance* appearance = unit ? unit->Appearance() : nullptr;
    PlayHello(appearance ? ExList::GetRandom(appearance->IdleAnimationStates()).AnimationName.Text() : "");
}

void EntityCitizen::GoInside() {
    ViewObjectDestroy();
    StartRoutine(moveOutTimer, ExitBuildingTimer());
}

Routine EntityCitizen::ExitBuildingTimer() {
    co_await Seconds(Random::Range(ShortestStay, LongestStay));
    while (!Controller()->IsShown()) co_await Seconds(1);
    ViewObjectCreate();
}

Vector3 EntityCitizen::WayOut() const {
    if (!target || IsViewOf(target, Map::DraggedObject())) return ViewObjectPosition();
    const ComponentMapObjectData* entrance = EntranceOf(target);
    return entrance ? entrance->PreEntrancePosition() : target->ViewObjectPosition();
}

// Both routines get their handle only at their first wait, or their own StopMoving would end them.
void EntityCitizen::PlayHello(std::string animName) {
    if (!ViewObject() || !ViewGameObject()->IsActiveInScene()) return;
    pauseRoutine.Stop();
    pauseRoutine = ViewObject()->StartRoutine(Hello(std::move(animName)));
}

void EntityCitizen::PlayJoy() {
    if (!ViewObject()) return;
    pauseRoutine.Stop();
    pauseRoutine = ViewObject()->StartRoutine(Joy());
}

Routine EntityCitizen::Hello(std::string animName) {
    if (!unit) co_return;
    StopMoving();
    StartRoutine(reminding, KeepReminding());
    if (UnitAppearance* appearance = unit ? unit->Appearance() : nullptr) {
        if (!animName.empty()) appearance->TriggerState(animName);
        const float pause = PauseAfter(*appearance, animName);
        RoutineHandle playing = appearance->WaitForAnim(false);
        co_await playing;
        co_await Seconds(pause);
    }
    pauseRoutine = {};
    leftFrom = Position();
    missedUntil = Clock::Now() + SecondsToMissHim;
    StartMoving(nullptr);
}

Routine EntityCitizen::Joy() {
    StopMoving();
    if (unit && unit->Appearance() && !joyAnims.empty())
        unit->Appearance()->TriggerState(ExList::GetRandom(joyAnims).Hash(), false);
    co_await Seconds(JoySeconds);
    StartMoving(nullptr);
}
