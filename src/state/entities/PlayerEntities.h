#pragma once

#include "state/entities/ComponentUpdater.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "state/entities/EntityPlacements.h"
#include "state/entities/EntityStarter.h"
#include "state/entities/FoundEntities.h"
#include "state/player/PlayerStored.h"

// Owns a player's entities; their views stand under its object.
class PlayerEntities : public PlayerStored<PlayerEntities> {
    OBJECT(PlayerEntities, PlayerStoredBase)
public:
    // Every entity of a loaded profile has been shown and started: frames after the player's own load events.
    static inline Event<PlayerEntities&> OnLoaded;
    // From the clearing at the start of a load until then.
    bool IsLoading() const { return starter.IsLoading(); }

    // In the order of creation. T is a behaviour class or an interface.
    template <class T = EntityBase> FoundEntities<T> GetEntities() const { return Filter<T>(entities, Any()); }
    template <class T = EntityBase, std::predicate<T&> Test> FoundEntities<T> GetEntities(Test test) const {
        return Filter<T>(entities, test);
    }
    // An entity that stands for another kind is listed under that one.
    template <class T = EntityBase> FoundEntities<T> GetEntities(const EntityData* kind) const {
        return Filter<T>(OfKind(kind), Any());
    }
    FoundEntities<EntityBase> GetEntities(DatabaseCategory category) const;
    FoundEntities<EntityBase> GetEntities(const TypeInfo& behaviour) const;
    int CountOf(const EntityData* kind) const { return int(OfKind(kind).size()); }

    // The first, or none.
    template <class T = EntityBase> T* GetEntity() const { return GetEntity<T>(Any()); }
    template <class T = EntityBase, std::predicate<T&> Test> T* GetEntity(Test test) const {
        for (size_t i = 0; i < entities.size(); ++i)
            if (T* entity = dynamic_cast<T*>(entities[i].Get()); entity && std::invoke(test, *entity)) return entity;
        return nullptr;
    }
    EntityBase* GetEntity(const EntityData* kind) const;
    EntityBase* GetEntity(std::string_view name) const;
    EntityBase* GetEntityByID(EntityID id) const;

    // Packs an entity away, of which only the kind is kept. Unforced it is refused.
    bool AddEntityInStorage(EntityBase& entity, bool forced);
    // The kind, once for each that is packed away.
    std::vector<EntityData*> GetEntitiesInStorage(int kindID) const;
    bool RemoveEntityFromStorage(const EntityData* kind);

    const EntityPlacement* FindPlacement(EntityID id) const;
    static bool GetOriginalFlipped(EntityID id);
    // False while its player is switched off: its entities live on unseen, and their time stands still.
    bool IsShown() const { return isShown; }

    std::string_view GetNameShort() const override { return "en"; }
    std::string_view GetNameFull() const override { return "Entities"; }
    JsonObject Serialize() override;
    void BeforeDeserialize(const JsonObject&) override;
    void Deserialize(const JsonObject& json) override;
    void OnActivated() override { isShown = true; }
    void OnDeactivated() override;

    void OnFrame() override;
    void OnApplicationQuit() override { isQuitting = true; }
    void OnDestroy() override;

private:
    friend class EntityBase;
    friend class EntityLoader;

    struct Any {
        bool operator()(const auto&) const { return true; }
    };
    template <class T, class List, class Test> static FoundEntities<T> Filter(const List& list, Test test) {
        FoundEntities<T> found;
        for (size_t i = 0; i < list.size(); ++i)
            if (T* entity = dynamic_cast<T*>(list[i].Get()); entity && std::invoke(test, *entity)) found.Add(entity);
        return found;
    }
    const std::vector<Ref<EntityBase>>& OfKind(const EntityData* kind) const;

    // Throws what the entity's initialisation throws.
    EntityBase* CreateEntity(EntityData& kind, Vector3 worldPosition, EntityID id);
    EntityID TakeID(EntityID wanted);
    void Remove(EntityBase& entity, bool isClearing);
    void Relist(EntityBase& entity, const EntityData& formerKind);
    void Clear();

    int viewsPerFrame = 5;

    std::vector<Owned<EntityBase>> entities;
    std::unordered_map<const EntityData*, std::vector<Ref<EntityBase>>> byKind;
    std::unordered_map<EntityID, Ref<EntityBase>> byID;
    int lastNumber = 0;

    std::unordered_map<EntityID, EntityPlacement> placements;
    std::set<EntityID> removedPlacements;
    std::vector<int> storedKinds;
    // Saved records that no entity stands for, mostly since their kind is gone. They keep their ids and are written
    // back: a mistake in the tables must not cost the player a building.
    std::map<EntityID, JsonObject> unclaimedRecords;

    ComponentUpdater updater;
    EntityStarter starter{*this};
    bool isShown = true, isQuitting = false;
};

namespace EntityHelper {
// Among the current player's entities.
int Count(const std::function<bool(EntityBase&)>& test);
}
