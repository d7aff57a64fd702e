#pragma once

#include "engine/scene/Component.h"

class EntityBase;
class EntityData;
class Node;
namespace Engine {
class BoxCollider;
}

struct BuyableClickerSettings {
    RECORD(BuyableClickerSettings)
    Ref<EntityData> Clicker;
    std::vector<Ref<BoxCollider>> Areas;  // they only mark regions, and are switched off

    std::vector<Engine::Bounds> Bounds;
    std::vector<Node*> Nodes;  // none before the map has its grid
};

// Where the kinds of collectable entities may stand: in boxes of their own, or else on the open land.
class BuyableClickersManager : public Component {
    OBJECT(BuyableClickersManager, Component)
public:
    // The newest; null when there is none.
    static BuyableClickersManager* Instance() { return instance; }

    // None for a kind without boxes of its own.
    const std::vector<Node*>* GetClickerNodes(const EntityData* kind) const;
    // The list itself.
    const std::vector<Bounds>& GetClickerAreas(const EntityData* kind) const;
    // These two give a zero box when there is none. Any of them; the first that holds it, else the nearest.
    Bounds GetClickerArea(const EntityData* kind) const;
    Bounds GetNearestArea(const EntityBase& entity) const;

    // Takes the open land as it is now; every load does.
    void RecreateColliderCache();

private:
    void OnWake() override;
    void OnDestroy() override;
    void FindNodes();
    const BuyableClickerSettings* SettingsOf(const EntityData* kind) const;

    static inline Ref<BuyableClickersManager> instance;

    std::vector<BuyableClickerSettings> clickerSettings;  // of two for one kind, the first holds

    std::map<int, const BuyableClickerSettings*> settingsCache;
    std::vector<Bounds> unlockedAreas;
};
