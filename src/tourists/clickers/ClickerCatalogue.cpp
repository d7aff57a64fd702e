/*
 * Turns the authored groups and areas into lookup tables on waking, and answers searches from them
 * afterwards. Waking drops empty entries, then adopts the groups, then the areas that refer to
 * them, and last maps items to the groups that drop them. Searches by index walk the lists, while
 * those by kind, template group or item use the maps. Live collectables aren't stored here:
 * entities come from the current player's farm, objects from the list of enabled ones.
 */
#include "tourists/clickers/ClickerCatalogue.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "tourists/clickers/ClickerArea.h"
#include "tourists/clickers/ClickerManager.h"
#include "tourists/clickers/ClickerObject.h"
#include "tourists/clickers/EntityClicker.h"

FIELDS(ClickerCatalogue, groups, temps, areas, DefaultObject)

template <class Group> static Group* GroupOfIndex(const std::vector<Owned<Group>>& list, int index) {
    // Index() gives a number to a group that has none, so a mere search can change the groups it
    // passes. Of two groups with the same index the first is found.
    auto found = std::ranges::find(list, index, [](Group* group) { return group->Index(); });
    return found == list.end() ? nullptr : found->Get();
}

void ClickerCatalogue::OnWake() {
    // What data got wrong has been logged, and left a gap.
    auto isMissing = [](const auto& entry) { return !entry; };
    // The gaps go before anything is adopted, because the loops after this use the entries without
    // a null check.
    std::erase_if(groups, isMissing);
    std::erase_if(temps, isMissing);
    std::erase_if(areas, isMissing);
    for (EntityGroup* group : groups) std::erase_if(group->Clickers, isMissing);
    for (PrefabGroup* group : temps) std::erase_if(group->Clickers, isMissing);

    // FindProducers calls Index(), which may draw a new number, so every group's owner and the
    // highest authored index must be known by then.
    AdoptGroups();
    AdoptAreas();
    FindProducers();
}

void ClickerCatalogue::AdoptGroups() {
    std::set<int> indexes;
    for (ClickerGroup* group : AllGroups()) {
        group->Owner = dynamic_cast<ClickerManager*>(this);
        // The field is read directly, since Index() would hand out a number before all authored
        // ones are known. Indexes 3, 7, 3 log the third group but keep it; maxGroup becomes 7 and
        // the next free index is 8.
        if (group->index <= 0 || !indexes.insert(group->index).second)
            Log::Error("A group of collectables needs an index of its own", group);
        maxGroup = std::max(maxGroup, group->index);
        group->CollectCount.Refresh(group->UnlockLevel);
        group->RestoreSpeed.Refresh(group->UnlockLevel);
    }
    // emplace keeps the first link, so a kind listed in two groups belongs to the earlier one.
    for (EntityGroup* group : groups)
        for (const EntityData* kind : group->Clickers) groupLinks.emplace(kind, group);
}

void ClickerCatalogue::AdoptAreas() {
    if (areas.empty())
        for (ClickerArea* area : GetObject().GetComponentsBelow<ClickerArea>(true)) areas.push_back(area);
    for (ClickerArea* area : areas) {
        area->owner = dynamic_cast<ClickerManager*>(this);
        // maxId starts at -1, so without any authored index the first area to ask gets 0.
        maxId = std::max(maxId, area->index);
        std::erase_if(area->Groups, [](const auto& served) { return !served; });
        for (ClickerArea::ClickerGroup* served : area->Groups) {
            served->owner = area;
            // An area that lists the same group twice is linked once. A group that no area serves
            // gets no entry here, so GetSpawner gives null for it and not an empty list.
            if (const PrefabGroup* group = served->Group()) ExList::AddOnce(group2Areas[group], area);
            else Log::Error(Format("There is no template group {0}", served->GroupIndex()), area);
        }
    }
}

std::vector<ClickerGroup*> ClickerCatalogue::AllGroups() const {
    std::vector<ClickerGroup*> all;
    for (EntityGroup* group : groups) all.push_back(group);
    for (PrefabGroup* group : temps) all.push_back(group);
    return all;
}

// Spawn areas

ClickerArea* ClickerCatalogue::operator[](int areaIndex) const {
    for (ClickerArea* area : areas)
        if (area && area->Index() == areaIndex) return area;
    return nullptr;
}

const ClickerCatalogue::AreaList* ClickerCatalogue::GetSpawner(int groupIndex) const {
    // AdoptAreas links no null group, so an unknown index finds nothing. The result points into
    // the map and doesn't outlive a call of SetGroup2Areas.
    auto link = group2Areas.find(FindTemplateGroup(groupIndex));
    return link == group2Areas.end() ? nullptr : &link->second;
}

// Groups

PrefabGroup* ClickerCatalogue::FindTemplateGroup(int index) const { return GroupOfIndex(temps, index); }
EntityGroup* ClickerCatalogue::FindEntityGroup(int index) const { return GroupOfIndex(groups, index); }

EntityGroup* ClickerCatalogue::FindGroup(const EntityData* kind) const {
    auto link = groupLinks.find(kind);
    return link == groupLinks.end() ? nullptr : link->second.Get();
}

int ClickerCatalogue::GetMaxCount(const EntityData* kind) const {
    const EntityGroup* group = FindGroup(kind);
    return group ? group->MaxCount : 0;
}

// What is alive

std::vector<EntityClicker*> ClickerCatalogue::GetGroupEntities(const EntityData* kind) const {
    return GetGroupEntities(FindGroup(kind));
}

std::vector<EntityClicker*> ClickerCatalogue::GetGroupEntities(const EntityGroup* group) const {
    std::vector<EntityClicker*> found;
    if (const PlayerEntities* farm = PlayerEntities::Current(); farm && group)
        for (const EntityData* kind : group->Clickers)
            for (EntityClicker* entity : farm->GetEntities<EntityClicker>(kind)) ExList::AddOnce(found, entity);
    return found;
}

std::vector<ClickerObject*> ClickerCatalogue::GetGroupEntities(const PrefabGroup* group) const {
    std::vector<ClickerObject*> found;
    // Without the check of group, a null argument would match the objects that belong to no group.
    for (ClickerObject* object : ClickerObject::Existing())
        if (group && object->Group() == group) found.push_back(object);
    return found;
}

ClickerCatalogue::Objects ClickerCatalogue::GetGroupEntities(int groupIndex, bool readyOnly) const {
    Objects found;
    if (const EntityGroup* group = FindEntityGroup(groupIndex)) {
        // An entity without a view object is left out, even when readyOnly is false.
        for (const EntityClicker* entity : GetGroupEntities(group))
            if (!readyOnly && entity->ViewGameObject()) found.push_back(entity->ViewGameObject());
    } else {
        for (const ClickerObject* object : GetGroupEntities(FindTemplateGroup(groupIndex)))
            found.push_back(&object->GetObject());
    }
    return found;
}

ClickerCatalogue::Objects ClickerCatalogue::GetGroupEntities(std::span<const int> groupIndexes, bool readyOnly) const {
    Objects found;
    // An index given twice adds its objects twice.
    for (int index : groupIndexes) std::ranges::copy(GetGroupEntities(index, readyOnly), std::back_inserter(found));
    return found;
}

ClickerCatalogue::Objects ClickerCatalogue::GetGroupEntities(const ItemData* item, bool readyOnly) const {
    return item ? GetGroupEntities(GetProducer(item->id), readyOnly) : Objects();
}

// Where an item is found

const ClickerCatalogue::Producer& ClickerCatalogue::GetProducer(int itemId) const {
    // The result is a reference, so an unknown item needs an empty list that outlives the call.
    static const Producer none;
    auto found = producers.find(itemId);
    return found == producers.end() ? none : found->second;
}

ClickerCatalogue::Producer ClickerCatalogue::FindProducer(const ItemData* item) const {
    Producer found;
    for (ClickerGroup* group : AllGroups())
        if (item && std::ranges::count(group->Drop, item->id, &Item::Id)) ExList::AddOnce(found, group->Index());
    return found;
}

void ClickerCatalogue::FindProducers() {
    // Items that no group drops any more must vanish too. References that GetProducer gave out
    // earlier end here.
    producers.clear();
    // An item dropped by groups 2 and 5 is looked up twice, with the same result {2, 5} each time.
    for (const ClickerGroup* group : AllGroups())
        for (const Item& item : group->Drop) producers[item.Id()] = FindProducer(item.Data());
}
