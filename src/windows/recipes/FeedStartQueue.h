#pragma once

#include "engine/object/Ref.h"

namespace Engine {
class Sprite;
}
class BubbleIcon;
class EntityBase;
class ItemCraftData;
class ItemData;

// Those who have taken a recipe or a tool during a drag, but can't be paid for from the storages.
class FeedStartQueue {
public:
    // False when the job could not be added.
    using AddJob = std::function<bool(const ItemCraftData&, EntityBase&)>;
    // The item of which that one takes a piece; none to pass it over.
    using ToolOf = std::function<const ItemData*(EntityBase&)>;
    // False when it refuses.
    using Serve = std::function<bool(EntityBase&)>;
    enum class AfterRefusal { GoOn, Stop };

    bool IsEmpty() const { return waiting.empty(); }
    bool Holds(const EntityBase* entity) const {
        return std::ranges::count(waiting, entity, &Ref<EntityBase>::Get) > 0;
    }
    // With a template, it waits under a bubble of that icon.
    void Add(EntityBase& entity, BubbleIcon* bubble, Sprite* icon);
    void Clear();

    // One payment for all, then a job each, as long as the owner lives: the player may take his time. Meanwhile a
    // producer may go or its queue fill up, and then its share comes back.
    void Pay(int recipeId, Object& owner, AddJob addJob) const;
    // The same for a tool each. One that has gone counts as refusing.
    void PayTools(const ToolOf& toolOf, Object& owner, Serve serve, AfterRefusal afterRefusal) const;

private:
    std::vector<Ref<EntityBase>> waiting;
};
