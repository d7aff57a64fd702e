#pragma once

#include "engine/object/Ref.h"

namespace Engine {
class Sprite;
}
class BubbleIcon;
class EntityBase;
class ItemCraftData;

// Those who have taken a recipe during a drag, but can't be paid for from the storages.
class FeedStartQueue {
public:
    // False when the job could not be added.
    using AddJob = std::function<bool(const ItemCraftData&, EntityBase&)>;

    bool IsEmpty() const { return waiting.empty(); }
    // With a template, it waits under a bubble of that icon.
    void Add(EntityBase& entity, BubbleIcon* bubble, Sprite* icon);
    void Clear();

    // One payment for all, then a job each, as long as the owner lives: the player may take his time. Meanwhile a
    // producer may go or its queue fill up, and then its share comes back.
    void Pay(int recipeId, Object& owner, AddJob addJob) const;

private:
    std::vector<Ref<EntityBase>> waiting;
};
