#pragma once

#include "state/entities/ComponentController.h"

class EntityData;
class ItemData;
namespace Engine {
class Sprite;
}

// The controller of production queues. It knows, across all entity kinds, who makes what.
class ComponentJobQueue : public ComponentController {
    OBJECT(ComponentJobQueue, ComponentController)
public:
    using ProducerInfo = std::vector<Ref<EntityData>>;
    using ProducedInfo = std::vector<Ref<ItemData>>;

    enum class ProduceableResult {
        Unknown,      // no entity kind makes the item
        Available,    // the local player has a producer of it that works
        Unavailable,  // he has none, or only broken ones
    };

    ComponentJobQueue() : ComponentController("JOB", "Job Queue") {}
    static ComponentJobQueue& Instance();
    // Lets item descriptions name the building that makes an item.
    static void Install();

    Ref<Sprite> DefaultCollector;

    // What is authored for that item or kind, else what the recipes say. Empty for an id without a kind.
    const ProducerInfo& GetProducers(int itemId) const;
    const ProducedInfo& GetProduced(int entityKindId) const;
    // The first, or none.
    EntityData* GetProducer(int itemId) const;

    // From the recipes alone, in table order; those with a negative time don't count.
    static ProducerInfo FindProducer(int itemId);
    static ProducedInfo FindProduced(int entityKindId);
    // The kinds with a recipe for the item, whatever its time.
    static ProducerInfo GetUsers(int itemId);

    // As the farm stands at this moment; inside their events, a new entity counts and a destroyed one doesn't.
    ProduceableResult IsProduceable(const ItemData* item) const;

private:
    // By the name of the item, and of the entity kind. What isn't authored is added when first asked for.
    mutable std::map<std::string, ProducerInfo> producers;
    mutable std::map<std::string, ProducedInfo> produced;
};
ENUM(ComponentJobQueue::ProduceableResult, Unknown, Available, Unavailable)
