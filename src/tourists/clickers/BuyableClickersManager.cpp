/*
 * Works out in which boxes and on which map nodes each kind of collectable entity may stand.
 * OnWake turns the markers into bounds and indexes the settings by the kind's id, FindNodes adds
 * the nodes when a grid is there, and RecreateColliderCache gathers the borders of the unlocked
 * areas. The queries look up the kind's settings, and the box queries fall back on those borders.
 */
#include "tourists/clickers/BuyableClickersManager.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"

FIELDS(BuyableClickerSettings, Clicker, Areas)
FIELDS(BuyableClickersManager, clickerSettings)

void BuyableClickersManager::OnWake() {
    instance = this;
    for (BuyableClickerSettings& settings : clickerSettings) {
        for (BoxCollider* marker : settings.Areas) {
            if (!marker) continue;
            marker->SetEnabled(false);
            // The centre is relative to the marker's object: at (10, 0, 5) with centre (1, 0, 0),
            // the box lies around (11, 0, 5).
            settings.Bounds.push_back({marker->GetObject().Position() + marker->center, marker->size});
        }
        // These pointers lead into clickerSettings, which must not grow or shrink from here on.
        if (settings.Clicker) settingsCache.emplace(settings.Clicker->id, &settings);
    }
    // The grid may have been there before this object woke; without one, this returns at once and
    // the event calls it later.
    FindNodes();
    Map::OnGridInitialized.Add<&BuyableClickersManager::FindNodes>(this);
    AreaManager::OnAreasApplied.Add<&BuyableClickersManager::RecreateColliderCache>(this);
}

// So that the areas stop following loads for nobody.
void BuyableClickersManager::OnDestroy() {
    AreaManager::OnAreasApplied.Remove<&BuyableClickersManager::RecreateColliderCache>(this);
}

void BuyableClickersManager::FindNodes() {
    Map* map = Map::Instance();
    if (!map || !map->NodeAt(0)) return;
    for (BuyableClickerSettings& settings : clickerSettings) {
        // A new grid would otherwise leave the nodes of the former one in the list.
        settings.Nodes.clear();
        for (const Bounds& box : settings.Bounds)
            for (Node* node : map->GetNodesInArea(box)) settings.Nodes.push_back(node);
    }
}

void BuyableClickersManager::RecreateColliderCache() {
    unlockedAreas.clear();
    if (const AreaManager* land = AreaManager::Instance())
        for (const Area* area : land->AreasUnlocked) unlockedAreas.push_back(area->ZoneBorder());
}

const BuyableClickerSettings* BuyableClickersManager::SettingsOf(const EntityData* kind) const {
    auto found = kind ? settingsCache.find(kind->id) : settingsCache.end();
    return found == settingsCache.end() ? nullptr : found->second;
}

const std::vector<Node*>* BuyableClickersManager::GetClickerNodes(const EntityData* kind) const {
    const BuyableClickerSettings* settings = SettingsOf(kind);
    return settings ? &settings->Nodes : nullptr;
}

const std::vector<Bounds>& BuyableClickersManager::GetClickerAreas(const EntityData* kind) const {
    const BuyableClickerSettings* settings = SettingsOf(kind);
    // Settings without a box still count: that kind gets an empty list, not the open land.
    return settings ? settings->Bounds : unlockedAreas;
}

Bounds BuyableClickersManager::GetClickerArea(const EntityData* kind) const {
    return ExList::GetRandom(GetClickerAreas(kind));
}

Bounds BuyableClickersManager::GetNearestArea(const EntityBase& entity) const {
    const Vector3 place = entity.Position();
    const std::vector<Bounds>& boxes = GetClickerAreas(&entity.GetEntityData());
    // Being inside counts before distance. At x = 1 in a box from 0 to 20 the centre is 9 away,
    // while that of a neighbour from -4 to 0 is only 3 away.
    for (const Bounds& box : boxes)
        if (box.Contains(place)) return box;
    return ExList::First(boxes, [&](const Bounds& a, const Bounds& b) {
        return glm::distance(a.center, place) < glm::distance(b.center, place);
    });
}
