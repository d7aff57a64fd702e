/*
 * Fills an emptied entity list in fixed steps: check the size, reserve the saved ids, create the
 * placed entities, then the built ones, and at last read the records in two passes. A record waits
 * in the list's unclaimedRecords until its entity is about to be made; one that nobody takes stays
 * there and is saved again. Failures of single entities are gathered as text while the others go
 * on.
 */
#include "state/entities/EntityLoader.h"

#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObject.h"
#include "world/objects/ComponentMapObjectData.h"

static EntityID IDOf(const JsonObject& record) { return record.Get<EntityID>("eId", 0); }

static EntityData* KindOf(const JsonObject& record) { return EntityDatabase::Instance()[record.Get("sId", -1)]; }

// A construction site stands for nothing without the kind that is being built.
static bool LacksItsTarget(const JsonObject& record) {
    return record.Has("bld") && !EntityDatabase::Instance()[record.Get("bld", -1)];
}

// Empty for a farm that play could have made. It is asked before anything is built, which is what takes the time.
static std::string WhyTooLarge(const JsonArray& records) {
    constexpr size_t mostEntities = 10'000;
    constexpr int mostLayers = 3;
    if (records.Count() > mostEntities) return Format("Far too many entities: {0}", records.Count());
    if (!Map::Instance()) return "";

    int covered = 0;
    for (const JsonValue& record : records)
        if (const EntityData* kind = KindOf(record.AsObject()))
            if (const auto* map = kind->GetData<ComponentMapObjectData>())
                covered += map->CellsCovered(record["cm"][map->Owner().NameShort()].AsObject());
    const int cells = Map::Instance()->Size().x * Map::Instance()->Size().y;
    // A map of 100 by 100 cells lets 30,000 covered cells pass and refuses 30,001.
    if (covered <= mostLayers * cells) return "";
    return Format("Far too many entities: they cover {0} cells of a map of {1}", covered, cells);
}

void EntityLoader::Load(const JsonArray& records) {
    if (std::string why = WhyTooLarge(records); !why.empty()) {
        Load(nullptr);  // the bare village, as after any other failure
        throw std::runtime_error(why);
    }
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
        // Built and authored entities count separately. Saved ids 12 and 7 are built number 6 and
        // authored number 3, so lastNumber becomes 6 and TakeID tries 7 next.
        if (!EntityIDs::IsAuthored(id)) list.lastNumber = std::max(list.lastNumber, EntityIDs::Number(id));
    }
}

void EntityLoader::CreatePlacements() {
    auto placements = EntityPlacements::Gather();
    for (const EntityPlacement& placement : placements) {
        // The list keeps a copy with the position in its own space, while the loop below passes on
        // the world position that CreateEntity takes.
        EntityPlacement& known = list.placements[placement.ID()] = placement;
        known.Position = list.GetObject().ToLocal(placement.Position);
    }
    for (const EntityPlacement& placement : placements) {
        // Taken out even if the entity was removed in play, or its old record would go on being
        // saved as unclaimed.
        auto saved = list.unclaimedRecords.extract(placement.ID());
        if (list.removedPlacements.contains(placement.ID())) continue;
        JsonObject authored = placement.state ? placement.state.DeepCopy() : nullptr;
        Create(*placement.kind, placement.Position, placement.ID(), saved ? saved.mapped() : authored);
    }
}

// Where it stands is for its components to read.
void EntityLoader::CreateBuilt(const JsonObject& record) {
    EntityID id = IDOf(record);
    EntityData* kind = KindOf(record);
    // Leaving before the erase keeps the record of an unknown kind or target for the next save. A
    // placement's record was dealt with in CreatePlacements.
    if (!kind || LacksItsTarget(record) || list.FindPlacement(id)) return;
    // The id must be given free first, since TakeID refuses one that is still reserved.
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
    // Each pass tests the reference anew, because reading one entity may destroy another.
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
