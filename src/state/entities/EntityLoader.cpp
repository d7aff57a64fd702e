#include "state/entities/EntityLoader.h"

#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"

static EntityID IDOf(const JsonObject& record) { return record.Get<EntityID>("eId", 0); }

void EntityLoader::Load(const JsonArray& records) {
    ReserveIDs(records);
    CreatePlacements();
    for (const JsonValue& record : records) CreateBuilt(record.AsObject());
    ReadAll(&EntityBase::Deserialize);
    ReadAll(&EntityBase::AfterDeserialize);
    if (!failures.empty()) throw std::runtime_error(failures);
}

// Before anything is made: an entity may make others while it is loaded, and those must not take a saved id.
void EntityLoader::ReserveIDs(const JsonArray& records) {
    for (const JsonValue& saved : records) {
        EntityID id = IDOf(saved.AsObject());
        if (id) list.unclaimedRecords.emplace(id, saved.AsObject());
        if (!EntityIDs::IsAuthored(id)) list.lastNumber = std::max(list.lastNumber, EntityIDs::Number(id));
    }
}

void EntityLoader::CreatePlacements() {
    auto placements = EntityPlacements::Gather();
    for (const EntityPlacement& placement : placements) {
        EntityPlacement& known = list.placements[placement.ID()] = placement;
        known.Position = list.GetObject().ToLocal(placement.Position);
    }
    for (const EntityPlacement& placement : placements) {
        auto saved = list.unclaimedRecords.extract(placement.ID());
        if (list.removedPlacements.contains(placement.ID())) continue;
        JsonObject authored = placement.state ? placement.state.DeepCopy() : nullptr;
        Create(*placement.kind, placement.Position, placement.ID(), saved ? saved.mapped() : authored);
    }
}

// Where it stands is for its components to read.
void EntityLoader::CreateBuilt(const JsonObject& record) {
    EntityID id = IDOf(record);
    EntityData* kind = EntityDatabase::Instance()[record.Get("sId", -1)];
    if (!kind || list.FindPlacement(id)) return;
    list.unclaimedRecords.erase(id);
    Create(*kind, list.GetObject().Position(), id, record);
}

void EntityLoader::Create(EntityData& kind, Vector3 worldPosition, EntityID id, const JsonObject& record) {
    Try(kind, id, [&] {
        EntityBase* entity = list.CreateEntity(kind, worldPosition, id);
        if (entity && record) loaded.push_back({entity, record});
    });
}

void EntityLoader::ReadAll(void (EntityBase::*read)(const JsonObject&)) {
    for (const Loaded& next : loaded)
        if (EntityBase* entity = next.entity)
            Try(entity->GetEntityData(), entity->ID(), [&] { (entity->*read)(next.record); });
}

void EntityLoader::Try(const EntityData& kind, EntityID id, const std::function<void()>& step) {
    try {
        step();
    } catch (...) {
        failures += Format("{0}{1} {2}: {3}", failures.empty() ? "" : "\n", kind.Name(), id, FailureText());
    }
}
