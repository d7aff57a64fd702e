#pragma once

#include "engine/scene/Component.h"
#include "tourists/clickers/EntityGroup.h"
#include "tourists/clickers/PrefabGroup.h"

class ClickerArea;
class EntityClicker;

// The lower layer of ClickerManager: the groups and spawn areas as authored, and the ways to look them up. What matches
// nothing gives none, 0 or an empty list.
class ClickerCatalogue : public Component {
    OBJECT(ClickerCatalogue, Component)
public:
    using AreaList = std::vector<Ref<ClickerArea>>;
    using AreaLinks = std::map<const PrefabGroup*, AreaList>;
    using Objects = std::vector<Ref<SceneObject>>;
    // The indexes of the groups that drop an item.
    using Producer = std::vector<int>;

    // For members without a template of their own.
    Ref<ClickerObject> DefaultObject;

    // Spawn areas

    const AreaList& Areas() const { return areas; }
    ClickerArea* operator[](int areaIndex) const;
    const AreaLinks& Group2Areas() const { return group2Areas; }
    void SetGroup2Areas(AreaLinks value) { group2Areas = std::move(value); }
    // Those that serve the template group.
    const AreaList* GetSpawner(int groupIndex) const;
    int GetNextId() { return ++maxId; }

    // Groups

    EntityGroup* FindGroup(const EntityData* kind) const;
    template <class T = ClickerGroup> T* FindGroup(int index) const {
        T* found = dynamic_cast<T*>(FindTemplateGroup(index));
        return found ? found : dynamic_cast<T*>(FindEntityGroup(index));
    }
    int GetMaxCount(const EntityData* kind) const;
    int GetNextGroupIndex() { return ++maxGroup; }

    // What is alive of a group; entities are the local player's

    std::vector<EntityClicker*> GetGroupEntities(const EntityData* kind) const;
    std::vector<EntityClicker*> GetGroupEntities(const EntityGroup* group) const;
    std::vector<ClickerObject*> GetGroupEntities(const PrefabGroup* group) const;
    // Entities never count as ready.
    Objects GetGroupEntities(int groupIndex, bool readyOnly) const;
    Objects GetGroupEntities(std::span<const int> groupIndexes, bool readyOnly) const;
    Objects GetGroupEntities(const ItemData* item, bool readyOnly) const;

    // Where an item is found; entity groups come first

    const Producer& GetProducer(int itemId) const;
    Producer FindProducer(const ItemData* item) const;
    // Again after a change of the drops.
    void FindProducers();

protected:
    void OnWake() override;
    // Entity groups first.
    std::vector<ClickerGroup*> AllGroups() const;

    std::vector<Owned<EntityGroup>> groups;
    std::vector<Owned<PrefabGroup>> temps;
    AreaList areas;  // when data leaves them out: those below it

private:
    PrefabGroup* FindTemplateGroup(int index) const;
    EntityGroup* FindEntityGroup(int index) const;
    void AdoptGroups();
    void AdoptAreas();

    std::map<const EntityData*, Ref<EntityGroup>> groupLinks;
    AreaLinks group2Areas;
    std::map<int, Producer> producers;
    int maxId = -1, maxGroup = 0;
};
