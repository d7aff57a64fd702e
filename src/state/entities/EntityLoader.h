#pragma once

#include "engine/object/Ref.h"
#include "engine/system/Json.h"
#include "state/entities/EntityID.h"

class EntityBase;
class EntityData;
class PlayerEntities;

// One act of filling an empty entity list from the scene's placements and a profile's records.
class EntityLoader {
public:
    explicit EntityLoader(PlayerEntities& list) : list(list) {}

    // An entity that fails doesn't stop the others; all failures are thrown together at the end.
    void Load(const JsonArray& records);

private:
    struct Loaded {
        Ref<EntityBase> entity;
        JsonObject record;
    };

    void ReserveIDs(const JsonArray& records);
    void CreatePlacements();
    void CreateBuilt(const JsonObject& record);
    void Create(EntityData& kind, Vector3 worldPosition, EntityID id, const JsonObject& record);
    void ReadAll(void (EntityBase::*read)(const JsonObject&));
    void Try(const EntityData& kind, EntityID id, const std::function<void()>& step);

    PlayerEntities& list;
    std::vector<Loaded> loaded;
    std::string failures;
};
