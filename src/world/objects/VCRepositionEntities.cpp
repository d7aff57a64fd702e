/*
 * Collects packs for one player and works through them when that player's entities have loaded.
 * All views are first created and stamped on the grid; then each entity that a pack names by
 * category or kind is checked, and moved if its place is taken.
 */
#include "world/objects/VCRepositionEntities.h"

#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"
#include "world/map/Map.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(RepositionPack, Categories, Entities)
FIELDS(VCRepositionEntities, Packs)

static constexpr int SearchRadius = 50;

// None for an entity that isn't on the map, or may not be seen.
static MapObject* Shown(EntityBase& entity) {
    entity.ViewObjectCreate();
    auto* map = entity.GetData<ComponentMapObjectData>();
    return map ? map->GetMapObject() : nullptr;
}

void VCRepositionEntities::ApplyPack(Player& player, const VersionUpdateInfo& pack) {
    currentPlayer = &player;
    currentPacks.push_back(pack);
    PlayerEntities::OnLoaded.AddOnce<&VCRepositionEntities::RepositionOnLoad>(this);
}

void VCRepositionEntities::RepositionOnLoad(PlayerEntities& list) {
    // Another player's list may load first; the packs then go on waiting for their own.
    if (list.GetPlayer() != currentPlayer) return;
    PlayerEntities::OnLoaded.Remove<&VCRepositionEntities::RepositionOnLoad>(this);
    currentPlayer = nullptr;

    // Everything must be on the grid before any place is judged.
    for (EntityBase* entity : list.GetEntities())
        if (MapObject* view = Shown(*entity)) view->RequestColliders();

    // Emptied before the work starts, so that a later load doesn't apply the same packs again.
    for (const VersionUpdateInfo& pack : std::exchange(currentPacks, {})) {
        for (DatabaseCategory category : pack.Categories)
            for (EntityBase* entity : list.GetEntities(category)) ResetEnt(*entity);
        for (const EntityData* kind : pack.Entities)
            for (EntityBase* entity : list.GetEntities(kind)) ResetEnt(*entity);
    }
}

void VCRepositionEntities::ResetEnt(EntityBase& entity) {
    auto* map = entity.GetData<ComponentMapObjectData>();
    if (entity.IsDefault() && map && map->IsClickable()) MoveToFreePlace(entity);
}

void VCRepositionEntities::MoveToFreePlace(EntityBase& entity) {
    MapObject* view = Shown(entity);
    if (!view) return;

    Vector3 position = view->GetObject().Position(), free;
    // An entity whose place is free stays there; the search, up to a radius of 50, runs only for
    // the others.
    if (Map::CheckFreeSpace(view, position) || !Map::FindFreeSpace(view, position, free, SearchRadius)) return;
    view->GetObject().SetPosition(free);
    // Stamped at once, so that the search for the next entity finds this place taken.
    view->ApplyToMap();
}
