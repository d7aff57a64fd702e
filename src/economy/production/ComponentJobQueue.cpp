/*
 * Answers which entity kinds make an item, which items a kind makes, and whether the current
 * player can have an item made now. FindProducer and FindProduced search the recipes, while
 * GetProducers and GetProduced keep the answers by name and prefer entries that are already in the
 * maps. IsProduceable goes through the player's entities of the producing kinds and lets Works
 * judge each.
 */
#include "economy/production/ComponentJobQueue.h"

#include "core/collections/ExList.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/repair/ComponentRepairableData.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/IUnlockable.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/ItemDescription.h"

FIELDS(ComponentJobQueue, DefaultCollector, producers, produced)

namespace {

bool IsListed(const ItemCraftData& recipe) { return recipe.Time >= 0; }

// The counts filter is what sets FindProducer apart from GetUsers: the former passes over recipes
// with a negative time, the latter takes them all. A kind is judged by the one recipe that
// GetRecipe returns for the item.
ComponentJobQueue::ProducerInfo KindsWithRecipe(int itemId, bool (*counts)(const ItemCraftData&)) {
    ComponentJobQueue::ProducerInfo kinds;
    if (itemId < 0) return kinds;
    for (EntityData* kind : EntityDatabase::Instance())
        if (auto* queue = kind->GetData<ComponentJobQueueData>())
            if (const ItemCraftData* recipe = queue->GetRecipe(itemId); recipe && counts(*recipe))
                kinds.push_back(kind);
    return kinds;
}

template <class Info>
const Info& Remembered(std::map<std::string, Info>& known, const DatabaseEntry* entry, Info (*find)(int)) {
    // Shared by all calls without an entry, so that a reference can be returned here too.
    static const Info none;
    if (!entry) return none;
    auto found = known.find(entry->Name());
    // The search runs only for a name not yet in the map, and an empty answer is kept as well.
    // References into a std::map stay valid when other entries are added, which the callers'
    // returned references rely on.
    return (found != known.end() ? found : known.emplace(entry->Name(), find(entry->id)).first)->second;
}

// A site is listed under the kind that it builds.
bool Works(const EntityBase& entity) {
    if (dynamic_cast<const EntityBuilder*>(&entity)) return false;
    if (const auto* repair = entity.GetData<ComponentRepairableData>(); repair && repair->NeedsRepair()) return false;
    // An entity that can't be unlocked at all counts as working; one that can must be repaired
    // first.
    const auto* repairable = dynamic_cast<const IUnlockable*>(&entity);
    return !repairable || repairable->IsRepaired();
}

const DatabaseEntry* ProducerOf(int itemId) { return ComponentJobQueue::Instance().GetProducer(itemId); }

}

ComponentJobQueue& ComponentJobQueue::Instance() {
    static Ref<ComponentJobQueue> instance;
    // Looked up again whenever the reference is empty, not just on the first call.
    if (!instance) instance = &EntityDatabase::Components().GetComponent<ComponentJobQueue>();
    return *instance;
}

void ComponentJobQueue::Install() { ItemDescription::GetParentEntry.AddOnce<&ProducerOf>(); }

const ComponentJobQueue::ProducerInfo& ComponentJobQueue::GetProducers(int itemId) const {
    return Remembered(producers, ItemDatabase::Instance()[itemId], &FindProducer);
}

const ComponentJobQueue::ProducedInfo& ComponentJobQueue::GetProduced(int entityKindId) const {
    return Remembered(produced, EntityDatabase::Instance()[entityKindId], &FindProduced);
}

EntityData* ComponentJobQueue::GetProducer(int itemId) const { return ExList::First(GetProducers(itemId)); }

ComponentJobQueue::ProducerInfo ComponentJobQueue::FindProducer(int itemId) {
    return KindsWithRecipe(itemId, &IsListed);
}

ComponentJobQueue::ProducerInfo ComponentJobQueue::GetUsers(int itemId) {
    return KindsWithRecipe(itemId, [](const ItemCraftData&) { return true; });
}

ComponentJobQueue::ProducedInfo ComponentJobQueue::FindProduced(int entityKindId) {
    ProducedInfo items;
    const EntityData* kind = EntityDatabase::Instance()[entityKindId];
    // A missing kind, or one without a queue, gives an empty list.
    if (auto* queue = kind ? kind->GetData<ComponentJobQueueData>() : nullptr)
        for (const ItemCraftData* recipe : queue->RecipeList)
            if (ItemData* item = recipe->Item.Data(); item && IsListed(*recipe)) ExList::AddOnce(items, item);
    return items;
}

// Read from the player's lists by kind, which follow every creation and destruction. A tally kept here by events
// would miss what a load repairs: an entity is announced before its saved state is read.
ComponentJobQueue::ProduceableResult ComponentJobQueue::IsProduceable(const ItemData* item) const {
    // Unknown comes before any look at the player, so an item that nobody makes is never reported
    // as Unavailable.
    if (!item || GetProducers(item->id).empty()) return ProduceableResult::Unknown;
    // Without a current player the answer is Unavailable.
    if (const PlayerEntities* farm = PlayerEntities::Current())
        for (const EntityData* kind : GetProducers(item->id))
            for (const EntityBase* producer : farm->GetEntities(kind))
                if (Works(*producer)) return ProduceableResult::Available;
    return ProduceableResult::Unavailable;
}
