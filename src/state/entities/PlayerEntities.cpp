/*
 * Keeps a player's entities in three lists that must agree: in order of creation, by id, and by
 * the kind each stands for. CreateEntity and Remove change all three, Relist only the last. Each
 * frame the starter is asked for more views and the components are updated. A save joins the
 * records of living entities with those that nobody claimed; a load needs BeforeDeserialize first,
 * which empties everything that Deserialize then fills.
 */
#include "state/entities/PlayerEntities.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/EntityLoader.h"

FIELDS(PlayerEntities, viewsPerFrame)

// From the back, where those stand that leave soonest.
template <class List> static auto PlaceOf(List& list, const EntityBase& entity) {
    // The entity must be listed, or next would step past the end. A reverse iterator's base lies
    // one place behind its element, hence the step before it.
    auto found = std::find_if(list.rbegin(), list.rend(), [&](auto& listed) { return listed.Id() == entity.Id(); });
    return std::next(found).base();
}

const std::vector<Ref<EntityBase>>& PlayerEntities::OfKind(const EntityData* kind) const {
    static const std::vector<Ref<EntityBase>> none;
    auto found = byKind.find(kind);
    return found == byKind.end() ? none : found->second;
}

FoundEntities<EntityBase> PlayerEntities::GetEntities(DatabaseCategory category) const {
    return GetEntities([&](EntityBase& entity) { return entity.GetEntityData().Category() == category; });
}

FoundEntities<EntityBase> PlayerEntities::GetEntities(const TypeInfo& behaviour) const {
    return GetEntities([&](EntityBase& entity) { return entity.DynamicType().IsA(behaviour); });
}

EntityBase* PlayerEntities::GetEntity(const EntityData* kind) const {
    const auto& listed = OfKind(kind);
    return listed.empty() ? nullptr : listed.front().Get();
}

EntityBase* PlayerEntities::GetEntity(std::string_view name) const {
    return GetEntity([&](EntityBase& entity) { return entity.Name() == name; });
}

EntityBase* PlayerEntities::GetEntityByID(EntityID id) const {
    auto found = byID.find(id);
    return found == byID.end() ? nullptr : found->second.Get();
}

bool PlayerEntities::AddEntityInStorage(EntityBase& entity, bool forced) {
    if (!forced || entity.isLeaving || entity.Controller() != this) return false;
    // Only the kind's id is kept, so the entity's own state is lost with it.
    storedKinds.push_back(entity.GetEntityData().id);
    entity.Destroy();
    return true;
}

std::vector<EntityData*> PlayerEntities::GetEntitiesInStorage(int kindID) const {
    EntityData* kind = EntityDatabase::Instance()[kindID];
    // Repeats the same kind once for each piece: with 901, 7, 901 stored, asking for 901 gives two
    // entries. An unknown kind gives none.
    return std::vector(kind ? size_t(std::ranges::count(storedKinds, kindID)) : 0, kind);
}

bool PlayerEntities::RemoveEntityFromStorage(const EntityData* kind) {
    auto found = kind ? std::ranges::find(storedKinds, kind->id) : storedKinds.end();
    if (found == storedKinds.end()) return false;
    storedKinds.erase(found);
    return true;
}

const EntityPlacement* PlayerEntities::FindPlacement(EntityID id) const {
    auto found = placements.find(id);
    return found == placements.end() ? nullptr : &found->second;
}

bool PlayerEntities::GetOriginalFlipped(EntityID id) {
    const EntityPlacement* placement = Active() ? Active()->FindPlacement(id) : nullptr;
    return placement && placement->IsFlipped;
}

EntityBase* PlayerEntities::CreateEntity(EntityData& kind, Vector3 worldPosition, EntityID id) {
    id = TakeID(id);
    EntityBase& entity = *entities.emplace_back(Clone(kind.SerializedBahaviour()));
    entity.Bind(kind, id, *this, worldPosition);
    // Listed before Initialize, so that code running there can find the entity, and others made
    // meanwhile can't take its id.
    byID[id] = &entity;
    byKind[&kind].push_back(&entity);
    removedPlacements.erase(id);
    try {
        entity.Initialize();
    } catch (...) {
        // Destroyed as in a clearing, so that a placement whose creation failed isn't noted as
        // removed for good.
        entity.Destroy(true);
        throw;
    }
    if (entity.IsDestroyed()) return nullptr;

    for (ComponentDataBase* component : entity.components) updater.Add(*component);
    starter.Add(entity);
    // Unlike a failure in Initialize, one in a listener is only logged and the entity stays.
    if (std::string failures = EntityBase::OnEntityCreate.CallSafe(entity); !failures.empty())
        Log::Error(failures, &entity);
    return entity.IsDestroyed() ? nullptr : &entity;
}

EntityID PlayerEntities::TakeID(EntityID wanted) {
    auto isFree = [&](EntityID id) { return !byID.contains(id) && !unclaimedRecords.contains(id); };
    if (wanted && isFree(wanted)) return wanted;
    if (wanted) Log::Error(Format("Entity id {0} is already in use", wanted), this);
    for (int tries = 0; tries < EntityIDs::MaxNumber; ++tries) {
        // Runs from 1 to 32767 and then begins again at 1, so number 0 is never given. After 6
        // comes 7, which makes the id 14.
        lastNumber = lastNumber % EntityIDs::MaxNumber + 1;
        if (EntityID id = EntityIDs::Built(lastNumber); isFree(id)) return id;
    }
    throw std::runtime_error("All entity ids are taken");
}

void PlayerEntities::Remove(EntityBase& entity, bool isClearing) {
    // Without this note the placement would bring the entity back at the next load. Clearing is no
    // removal in play and leaves none.
    if (!isClearing && entity.Defaults()) removedPlacements.insert(entity.ID());
    byID.erase(entity.ID());
    auto& ofKind = byKind[&entity.GetEntityData()];
    ofKind.erase(PlaceOf(ofKind, entity));
    // It has more to do before it ends itself.
    auto place = PlaceOf(entities, entity);
    place->Release();
    entities.erase(place);
}

// Call it after the entity has its new kind, with the one it was listed under until then.
void PlayerEntities::Relist(EntityBase& entity, const EntityData& formerKind) {
    if (&formerKind == &entity.GetEntityData()) return;
    auto& former = byKind[&formerKind];
    former.erase(PlaceOf(former, entity));
    byKind[&entity.GetEntityData()].push_back(&entity);
}

void PlayerEntities::Clear() {
    auto all = GetEntities().ToVector();
    // The newest go first, which lets PlaceOf find each near the back. Plain pointers will do, as
    // a destroyed entity stays readable until the end of the frame.
    for (EntityBase* entity : all | std::views::reverse) entity->Destroy(true);
    // What listeners made meanwhile belongs to the farm that is going.
    for (EntityBase* entity : GetEntities()) entity->Destroy(true);
}

// One that fails keeps its former record. Failing the whole section would keep every new building out of the saves,
// while what was paid for them is saved as spent.
static JsonObject RecordOf(EntityBase& entity) {
    JsonObject record = entity.JSONData();
    if (Guarded(&entity, [&] { record = entity.Serialize(); })) return record;
    // Serialize may have replaced the stored record before it failed, so a former one is put back.
    // A new building has none, and whatever was stored by then is used.
    if (record.Has("eId")) entity.SetJSONData(record);
    return entity.JSONData();
}

JsonObject PlayerEntities::Serialize() {
    JsonArray records, removed, stored;
    // A copy, because the temporary entities added below count as removed in this save only.
    std::set<EntityID> gone = removedPlacements;
    for (EntityBase* entity : GetEntities()) {
        if (!entity->IsTemporary()) {
            if (JsonObject record = RecordOf(*entity)) records.Add(std::move(record));
        } else if (entity->Defaults() && !entity->isTemporaryByDesign) {
            // An authored entity that became temporary in play would otherwise return from its
            // placement. One that is temporary by design is left to return.
            gone.insert(entity->ID());
        }
    }
    for (const auto& [id, record] : unclaimedRecords) records.Add(record);
    for (EntityID id : gone) removed.Add(id);
    for (int kindID : storedKinds) stored.Add(kindID);
    return {{"e", records}, {"d", removed}, {"s", stored}};
}

void PlayerEntities::BeforeDeserialize(const JsonObject&) {
    // Clearing comes first, since listeners may still change the lists below while the entities
    // go.
    Clear();
    starter.BeginLoad();
    placements.clear();
    removedPlacements.clear();
    storedKinds.clear();
    unclaimedRecords.clear();
    lastNumber = 0;
}

void PlayerEntities::Deserialize(const JsonObject& json) {
    // The removed ids must be known before the loader runs, because it skips their placements.
    for (const JsonValue& saved : json.GetArray("d"))
        if (auto id = saved.As<EntityID>()) removedPlacements.insert(*id);
    for (const JsonValue& saved : json.GetArray("s"))
        if (auto kindID = saved.As<int>()) storedKinds.push_back(*kindID);
    EntityLoader(*this).Load(json.GetArray("e"));
}

void PlayerEntities::OnDeactivated() {
    isShown = false;
    // One without a view isn't queued here, as it may be waiting in the queue already.
    for (EntityBase* entity : GetEntities([](EntityBase& entity) { return entity.ViewObject(); })) {
        starter.ShowAgainLater(*entity);
        entity->ViewObjectDestroy();
    }
}

void PlayerEntities::OnFrame() {
    using enum Player::LoadPhase;
    // In the phases between, the load is under way, so no views are made and no components
    // updated.
    if (auto phase = GetPlayer()->LoadingPhase(); phase != NotLoaded && phase != Success && phase != Failed) return;
    // Views are for the active player only, while the components of other players are updated too.
    if (GetPlayer() == Player::Active()) starter.ShowNext(viewsPerFrame);
    updater.Update(Clock::Delta());
}

void PlayerEntities::OnDestroy() {
    if (!isQuitting) return Clear();
    // They go without a word: the services that they would take their leave of may be gone already.
    for (EntityBase* entity : entities) entity->controller = nullptr;
    entities.clear();
}

// Answers 0 when there is no current list.
int EntityHelper::Count(const std::function<bool(EntityBase&)>& test) {
    PlayerEntities* list = PlayerEntities::Current();
    return list ? int(list->GetEntities(test).size()) : 0;
}
