/*
 * Keeps a herd of animals and merges the events of their separate queues into events of the yard.
 * Start makes animals up to the minimum, UnitAdd takes in newcomers, and AfterDeserialize brings
 * back the saved ones. All of them pass through TakeIn, which releases the animal from its former
 * yard, places it and subscribes to its events; UnitRemove ends those subscriptions. Places come
 * from GetYardPosition, which prefers the walking graph in the yard's view.
 */
#include "entities/producers/EntityYard.h"

#include "camera/GameCamera.h"
#include "core/geometry/ExVectors.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "presentation/effects/Effects.h"
#include "presentation/sorting/SortingGroupSorter.h"
#include "state/entities/PlayerEntities.h"
#include "town/units/UnitPathMono.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityYard, unitType, minUnits, maxUnits)

static constexpr std::string_view UnitsKey = "un";
static constexpr int SpotTries = 5;
// Compared with a squared length, which saves the root: animals less than about 0.894 apart are
// too near.
static constexpr float LeastSquaredDistance = 0.8f;
// Of the yard's size, each way from its middle, when it has no graph.
static constexpr float SpotReach = 0.4f;

// A fed animal that is already seen took its way from another yard's graph, or from none.
static void RestartWalk(EntityAnimal& animal) {
    if (animal.ViewObject() && animal.CurrentEntityState() == EntityState::PRODUCE)
        animal.StateChange(EntityState::PRODUCE);
}

EntityData* EntityYard::UnitType() const { return unitType; }
// The y of the result is the depth along the world's z. Without a map component the size is zero,
// and a yard with no graph then puts its animals at its middle.
Vector2 EntityYard::YardSize() const { return map ? ExVectors::xz(map->MapSize()) : Vector2(0); }

void EntityYard::Init() {
    EntityBase::Init();
    if (!unitType) Log::Error("EntityYard don't specify a Unit Type", this);
    map = GetData<ComponentMapObjectData>();
}

void EntityYard::Start() {
    EntityBase::Start();
    // The number is worked out once: a minimum of 2 with 1 animal present makes 1 more. A yard
    // that is destroyed on the way makes none after that.
    for (int missing = minUnits - int(units.size()); missing > 0 && !IsDestroyed(); --missing) {
        EntityBase* animal = Create(unitType, Position(), 0, Controller());
        if (!animal) return;
        // The view comes before UnitAdd, because TakeIn gives it its place.
        animal->ViewObjectCreate();
        // An entity that is not an EntityAnimal becomes null here, and UnitAdd ignores it.
        UnitAdd(dynamic_cast<EntityAnimal*>(animal), true);
    }
}

void EntityYard::OnViewEnable() {
    // The loop runs over a copy, so that an animal that leaves meanwhile does not upset it. The
    // copied Ref may have lost its animal by its turn, hence the tests.
    for (EntityAnimal* animal : std::vector(units)) {
        if (animal && animal->ViewObject()) RestartWalk(*animal);
        else if (animal) animal->ViewObjectCreate();
    }
    // A second pass, so that the views made above are there to be placed.
    for (EntityAnimal* animal : units) animal->SetViewObjectWorldPosition(GetYardPosition(animal));
    if (EntityView* view = ViewObject()) view->ChildNode().GetOrAddComponent<SortingGroupSorter>();
}

// The herd

bool EntityYard::UnitExist(const EntityAnimal* animal) const {
    return std::ranges::find(units, animal, &Ref<EntityAnimal>::Get) != units.end();
}

void EntityYard::UnitAdd(EntityAnimal* animal, bool asNewUnit) {
    if (!animal || UnitExist(animal) || IsFull()) return;
    TakeIn(*animal);
    RestartWalk(*animal);
    if (asNewUnit) ShowArrival(animal->Position());
}

// Does not test for room or for an animal already in the herd; its callers decide that.
void EntityYard::TakeIn(EntityAnimal& animal) {
    // The former yard lets go first, or both would list the animal and answer for its queue.
    if (animal.yard) animal.yard->UnitRemove(&animal);
    units.push_back(&animal);
    animal.SetParent(this);
    animal.yard = this;
    // The animal is already among the units, so it is named as the exception. Otherwise its own
    // old position would rule out the points around it.
    animal.SetViewObjectWorldPosition(GetYardPosition(&animal));

    animal.Jobs()->OnProduceEnqueue.AddOnce<&EntityYard::OnAnimalFed>(this);
    animal.Jobs()->OnProduceFinish.AddOnce<&EntityYard::OnAnimalReady>(this);
    animal.OnCollected.AddOnce<&EntityYard::OnAnimalCollected>(this);
}

void EntityYard::UnitRemove(EntityAnimal* animal) {
    if (!animal) return;
    // Mirrors the subscriptions made in TakeIn; one that is added there has to be removed here
    // too.
    animal->Jobs()->OnProduceEnqueue.Remove<&EntityYard::OnAnimalFed>(this);
    animal->Jobs()->OnProduceFinish.Remove<&EntityYard::OnAnimalReady>(this);
    animal->OnCollected.Remove<&EntityYard::OnAnimalCollected>(this);
    std::erase(units, Ref(animal));
}

// The animals with which a farm begins are no news.
void EntityYard::ShowArrival(Vector3 spot) {
    GameCamera* camera = GameCamera::Instance();
    // The mask holds every restriction but Move, so that Move alone does not keep an arrival from
    // being shown.
    if (!camera || GameCamera::IsRestricted(~GameCamera::Restrictions::Move)) return;
    if (!GetPlayer()->Loaded() || Controller()->IsLoading()) return;
    camera->Show(Position());
    // Several animals may arrive before the camera does; their spots gather here and are played
    // together.
    arrivals.push_back(spot);
    GameCamera::OnCameraReach.AddOnce<&EntityYard::PlayArrivalPuff>(this);
}

void EntityYard::PlayArrivalPuff() {
    // The list is emptied as it is taken, so each spot gets one puff, and a call with nothing
    // waiting does nothing.
    for (Vector3 spot : std::exchange(arrivals, {})) Effects::Play(spot, "Puff");
}

// Their queues

std::vector<ComponentJobQueueData*> EntityYard::Jobs() const {
    std::vector<ComponentJobQueueData*> queues;
    for (EntityAnimal* animal : units) queues.push_back(animal->Jobs());
    return queues;
}

bool EntityYard::JobsGotJob() const {
    return std::ranges::any_of(units,
                               [](EntityAnimal* one) { return one->Jobs()->GotJob() || one->Jobs()->GotDrop(); });
}

bool EntityYard::JobsGotDrop() const {
    return std::ranges::all_of(units, [](EntityAnimal* one) { return one->Jobs()->GotDrop(); });
}

void EntityYard::OnAnimalReady() {
    // Asked at each finish, but told only when no animal is left without a product: of three that
    // keep their products, the first two finish in silence and the third raises OnReady.
    if (JobsGotDrop()) OnReady(*this);
}

void EntityYard::OnAnimalCollected() {
    OnCollect(*this);
    // In a herd with animals JobsGotDrop implies JobsGotJob, so the first test matters only for an
    // empty yard, which counts as ready and not as idle.
    if (!JobsGotDrop() && !JobsGotJob()) OnIdle(*this);
}

// Places

const UnitPath* EntityYard::GetPath() const {
    auto* holder = GetViewComponentInChildren<UnitPathMono>();
    // The pointer leads into a component of the view, so ask for it anew instead of keeping it
    // beyond the view's life.
    return holder && !holder->Path.IsEmtpy() ? &holder->Path : nullptr;
}

Vector3 EntityYard::GetYardPosition(const EntityAnimal* except) const {
    const UnitPath* path = GetPath();
    // A yard of 10 by 6 gives offsets of up to 4 and 2.4 each way, which keeps the animals off its
    // edges.
    if (!path) return Position() + ExVectors::RandomXZ({YardSize().x, 0, YardSize().y}, -SpotReach, SpotReach);

    Vector3 spot;
    auto isTooNear = [&](const EntityAnimal* other) {
        Vector3 apart = other->Position() - spot;
        return other != except && glm::dot(apart, apart) < LeastSquaredDistance;
    };
    // The distance is a wish, not a promise: when all five points are too near another animal, the
    // last one is used, so a crowded yard cannot hold up the loop.
    for (int tries = 0; tries < SpotTries; ++tries) {
        spot = path->GetRandom()->GetRandomPoint();
        if (std::ranges::none_of(units, isTooNear)) break;
    }
    return spot;
}

// The saved form

JsonObject EntityYard::Serialize() {
    JsonArray ids;
    // An animal is written only by the yard it names as its own, so no two yards save the same
    // one.
    for (EntityAnimal* animal : units)
        if (animal->yard == this) ids.Add(animal->ID());
    JsonObject json = EntityBase::Serialize();
    json.Set(UnitsKey, std::move(ids));
    return json;
}

// The limit is for new animals: the player keeps his herd when it has been lowered since.
void EntityYard::AfterDeserialize(const JsonObject& json) {
    std::set<EntityAnimal*> seen;
    for (const JsonValue& id : json.GetArray(UnitsKey)) {
        // The animals must already be known to the controller at this point. An id that finds
        // nothing, or something other than an EntityAnimal, is passed over.
        auto* animal = dynamic_cast<EntityAnimal*>(Controller()->GetEntityByID(id.As<EntityID>().value_or(0)));
        if (animal && seen.insert(animal).second && !UnitExist(animal)) TakeIn(*animal);
    }
}
