/*
 * Runs a citizen's round: he picks a building, walks there, goes in or greets outside, and sets
 * out again. StartMoving chooses the target and starts the walk, OnStop gets its end, and GoInside
 * or GreetHere lead back to StartMoving. Beside it runs the round of orders, for which all
 * citizens share one list of CurrentCustomers and one timer: the list limits how many hold an
 * order, and the timer hands out new ones after an order has ended. While he is inside he has no
 * view, and moveOutTimer brings it back.
 */
#include "entities/characters/EntityCitizen.h"

#include "core/collections/ExList.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "quests/orders/TaskDatabase.h"
#include "quests/orders/Tasks.h"
#include "state/entities/PlayerEntities.h"
#include "town/units/TownUnit.h"
#include "town/units/UnitAppearance.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(EntityCitizen, generators, possibleCategories, joyAnims)

namespace {

constexpr uint8_t CitizenClickPriority = 5;
constexpr float JoySeconds = 5, ShortestStay = 9, LongestStay = 20;
constexpr int TriesToMove = 3;

bool IsViewOf(const EntityBase* entity, const IMapObject* object) {
    return entity && object && entity->ViewGameObject() == &object->GetSceneObject();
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
    // Zero means that no deadline is set, so the next StartTimer makes a new one.
    nextTimer = 0;
    timer.Stop();
    // When the game is left, entities go without a word.
    std::erase(CurrentCustomers, nullptr);
}

void EntityCitizen::OnPlayerLoaded(Player& player, bool) {
    if (!Player::IsCurrent(&player)) return;
    auto found = PlayerEntities::Get(&player)->GetEntities<EntityCitizen>();
    // Refs let the loop skip a citizen who is destroyed while others take their orders. Shuffled,
    // since MaxCustomers may leave the later ones without any.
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
    for (int id : generators) generatorKinds.push_back(TaskDatabase::Instance()[id]);
}

void EntityCitizen::Start() {
    Base::Start();
    // A view has done so already, but he may have been denied one.
    if (IsTemporary() && CurrentEntityState() == EntityState::NONE) StateReset();
    TakeQuest();
}

void EntityCitizen::OnDestroy(bool isClearing) {
    // Set first: from here on he takes no order, isn't listed as a customer and starts no walk
    // while the rest is taken down.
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
    // Without a view there is nobody to move; OnViewEnable starts the walk once he has one.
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
    // ViewObjectInstantiate needs the timer to know that he comes out by a door, so it ends only
    // here. Left running, it would create the view a second time when something else had already
    // shown him.
    moveOutTimer.Stop();
    StartMoving(nullptr);
    if (SceneObject* object = ViewGameObject()) object->SetLayer(LayersManager::clickerLayer);
}

void EntityCitizen::OnViewDisable() {
    // A view that stays behind would go on with it, after he is gone.
    pauseRoutine.Stop();
    retryRoutine.Stop();
    ViewGameObject()->SetLayer(LayersManager::clickableLayer);
    Base::OnViewDisable();
}

// Orders

int EntityCitizen::QuestWaitTime() {
    return TruncateTo(Tasks::Current()->QuestWaitTime.Evaluate({{"L", Player::Current()->Level()}}));
}

void EntityCitizen::StartTimer() {
    // A deadline already set stays, so a second order that ends meanwhile neither delays the timer
    // nor starts another.
    if (nextTimer <= 0) nextTimer = Clocks::Time() + QuestWaitTime();
    if (!timer) Player::Current()->StartRoutine(timer, RunTimer());
}

// Hands an order to a random free citizen at each deadline, until nobody is free or the places are
// full; then the next CompleteQuest has to start it again.
Routine EntityCitizen::RunTimer() {
    for (;; co_await NextFrame()) {
        for (; Clocks::Time() < nextTimer; co_await Seconds(1)) nextTimer = Clocks::Bounded(nextTimer, QuestWaitTime());
        auto free = PlayerEntities::Current()->GetEntities<EntityCitizen>(&EntityCitizen::CanTakeQuest).ToVector();
        if (!free.empty()) ExList::GetRandom(free)->TakeQuest();
        // Counted after TakeQuest, so the order that fills the last place ends the timer too.
        if (free.empty() || CurrentCustomers.size() >= MaxCustomers) break;
        // Counted from the old deadline, not from now, so lost time is made up. With a wait of 60,
        // a deadline of 100 and the clock at 350, five orders go out in successive frames, for 100
        // to 340, and the next is due at 400, if citizens and places suffice.
        nextTimer += QuestWaitTime();
    }
    nextTimer = 0;
}

TaskData* EntityCitizen::MainGenerator() const { return ExList::First(generatorKinds); }

// Also the filter by which RunTimer finds its candidates, so it must not change anything.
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

// Null asks for an order of his own kind, which CanTakeQuest may deny. A given order is held even
// when MaxCustomers is reached, as HoldNewQuest doesn't count.
void EntityCitizen::GiveQuest(SharedOrder order) {
    if (order != Quest()) {
        CancelQuest();
        SetQuest(nullptr);
    }
    // Before CanTakeQuest, which refuses whoever is still on the list.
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
    // The same target again changes nothing, or targetPrevious would lose the place before it.
    // When GreetHere sets null, the building just greeted becomes the previous one.
    if (target.Get() != value) targetPrevious = std::exchange(target, value);
}

bool EntityCitizen::TargetMatch(const EntityBase& entity) const {
    return ExList::Contains(possibleCategories, entity.GetEntityData().Category());
}

bool EntityCitizen::MayHeadFor(const EntityBase& entity) const {
    const bool isSite = &entity.OwnEntityData() != &entity.GetEntityData();
    // CancelMoving sends him elsewhere when his target is dragged; without the last check he could
    // draw the same building again.
    return !isSite && TargetMatch(entity) && !IsViewOf(&entity, Map::DraggedObject());
}

// Neither where he was last nor where another is heading or stands, unless that leaves nothing.
void EntityCitizen::ChooseTarget() {
    // Of three buildings, one his own last goal and one another citizen's, the third is drawn. If
    // there are only those two, free is empty and either may be drawn.
    const auto all = Controller()->GetEntities([&](EntityBase& entity) { return MayHeadFor(entity); }).ToVector();
    auto free = all;
    std::erase(free, Goal());
    // A citizen without a view, such as one indoors, doesn't keep a building from the others.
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
    // A retry still pending would replace this walk's target a second later.
    retryRoutine.Stop();
    bool walks = false;
    // The destination gets the first try only, and random targets the other two; with null all
    // three are random. The unit is tested anew before each try.
    for (int tries = 0; tries < TriesToMove && !walks && unit; ++tries) {
        if (destination && tries == 0) SetTarget(destination);
        else ChooseTarget();
        ApplyOnStop();
        walks = WalkToTarget();
    }
    if (!walks && unit) StartRoutine(retryRoutine, RetryLater());
    if (Quest() && ViewObject()) RemindOfQuest();
}

Routine EntityCitizen::RetryLater() {
    co_await Seconds(1);
    // Null, so that the retry draws new targets instead of insisting on the one that couldn't be
    // reached.
    StartMoving(nullptr);
}

// False when no walk could be started, which makes StartMoving try another target. Without a
// target he wanders nearby. One who goes inside gets two legs, to the doorstep and through the
// door; others stop at the doorstep, or at the border of a building without an entrance.
bool EntityCitizen::WalkToTarget() {
    if (!target) return unit->MoveAround(Position(), {2, 2}, false);
    if (const ComponentMapObjectData* entrance = EntranceOf(target)) {
        if (!GoesInside()) return unit->Move(entrance->PreEntrancePosition());
        return unit->Move(std::array{entrance->PreEntrancePosition(), entrance->EntrancePosition()});
    }
    auto* onMap = target->GetData<ComponentMapObjectData>();
    return unit->Move(!GoesInside() && onMap ? onMap->RandomBorderPosition(false, 0.5f) : target->Position());
}

// Ends a greeting, his joy and a pending retry as well, so he stands until something calls
// StartMoving again.
void EntityCitizen::StopMoving() {
    pauseRoutine.Stop();
    retryRoutine.Stop();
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
    // With a target, the end of a leg is no arrival yet: at the doorstep StepThroughDoor sends him
    // on, and Over follows when the whole walk is done.
    if (!HasArrived(stopped)) return StepThroughDoor(stopped);
    Base::OnStop(stopped);
    if (GoesInside()) GoInside();
    else GreetHere();
}

// Only from the doorstep: where that is built over, he would walk through the neighbour.
void EntityCitizen::StepThroughDoor(Unit& walker) const {
    constexpr float doorstep = 0.6f;
    // Only a TownUnit can take its next leg straight; for another unit nothing happens.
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
    // Started on the entity, which stays while he is inside, and not on the view that was just
    // destroyed.
    StartRoutine(moveOutTimer, ExitBuildingTimer());
}

Routine EntityCitizen::ExitBuildingTimer() {
    // After 9 to 20 seconds he is ready, but he waits on, asking once a second, while his entities
    // aren't shown.
    co_await Seconds(Random::Range(ShortestStay, LongestStay));
    while (!Controller()->IsShown()) co_await Seconds(1);
    ViewObjectCreate();
}

Vector3 EntityCitizen::WayOut() const {
    // A target that is gone or being dragged has no door to leave by, so he appears where his view
    // was last.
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
    if (UnitAppearance* appearance = unit ? unit->Appearance() : nullptr) {
        // An empty name triggers nothing, yet the wait below still takes place.
        if (!animName.empty()) appearance->TriggerState(animName);
        RoutineHandle playing = appearance->WaitForAnim(false);
        co_await playing;
    }
    pauseRoutine = {};
    StartMoving(nullptr);
}

Routine EntityCitizen::Joy() {
    StopMoving();
    if (unit && unit->Appearance() && !joyAnims.empty())
        unit->Appearance()->TriggerState(ExList::GetRandom(joyAnims).Hash(), false);
    // The five seconds pass even when there was no animation to trigger. Meanwhile pauseRoutine is
    // set, so StartMoving without a destination leaves him alone.
    co_await Seconds(JoySeconds);
    StartMoving(nullptr);
}
