/*
 * Finds an entity's window by matching the entity against three lists of links, and hangs a tap
 * handler on the current player's entities that are on the map. While enabled, it goes through the
 * entities that exist and then hears of new ones. The handlers live in tapHandlers until their
 * entities are destroyed. A tap opens the window found at linking, while OpenEntityInterface looks
 * it up anew.
 */
#include "world/links/EntityGUIManager.h"

#include "engine/object/Fields.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/Player.h"
#include "ui/windows/ExGUIManager.h"
#include "ui/windows/GUIManager.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityGUIManager::GUILink, Type)
FIELDS(EntityGUIManager::BehaviourLink, Behaviour)
FIELDS(EntityGUIManager::EntityLink, Entity)
FIELDS(EntityGUIManager::CategoryLink, Category)
FIELDS(EntityGUIManager, BehaviourLinks, EntityLinks, CategoryLinks)

class EntityGUIManager::TapHandler : public Object {
public:
    TapHandler(EntityBase& entity, WindowBase& window) : entity(&entity), window(&window) {}

    void OnTap(bool isCurrentPlayer) {
        if (isCurrentPlayer && entity && window) ExGUIManager::OpenFor(*window, entity);
    }

private:
    Ref<EntityBase> entity;
    Ref<WindowBase> window;
};

// IsMatched rejects an empty type, so a new link starts from the base class, which all entities
// pass.
EntityGUIManager::BehaviourLink::BehaviourLink() : Behaviour(EntityBase::StaticType()) {}

bool EntityGUIManager::BehaviourLink::IsMatched(const EntityBase& entity) const {
    return Behaviour && entity.DynamicType().IsA(*Behaviour.Type());
}

bool EntityGUIManager::EntityLink::IsMatched(const EntityBase& entity) const {
    return Entity == &entity.GetEntityData();
}

bool EntityGUIManager::CategoryLink::IsMatched(const EntityBase& entity) const {
    return entity.GetEntityData().Category() == Category;
}

void EntityGUIManager::OnWake() {
    if (!instance) instance = this;
    // Subscribed here and not in GUILinksSetActive, so that handlers of destroyed entities are
    // dropped even while linking is off.
    EntityBase::OnEntityDestroy.Add<&EntityGUIManager::Forget>(this);
}

WindowBase* EntityGUIManager::WindowOf(const EntityBase& entity) {
    const GUILink* link = instance ? instance->FindLink(entity) : nullptr;
    return link && link->Type ? GUIManager::GetWindow(*link->Type.Type()) : nullptr;
}

bool EntityGUIManager::OpenEntityInterface(EntityBase& entity) {
    WindowBase* window = WindowOf(entity);
    return window && ExGUIManager::OpenFor(*window, &entity);
}

void EntityGUIManager::GUILinksSetActive(bool active) {
    if (!active) return EntityBase::OnEntityCreate.Remove<&EntityGUIManager::AssignWindow>(this);
    // Entities created before the subscription below would otherwise be missed. Those linked
    // earlier are skipped in AssignWindow.
    if (PlayerEntities* entities = PlayerEntities::Current())
        for (EntityBase* entity : entities->GetEntities()) AssignWindow(*entity);
    EntityBase::OnEntityCreate.AddOnce<&EntityGUIManager::AssignWindow>(this);
}

const EntityGUIManager::GUILink* EntityGUIManager::FindLink(const EntityBase& entity) const {
    // Generic because the three vectors hold different structs. The pointer it returns leads into
    // a member vector, and holds only while that list is unchanged.
    auto firstOf = [&](const auto& links) -> const GUILink* {
        auto link = std::ranges::find_if(links, [&](const GUILink& link) { return link.IsMatched(entity); });
        return link == links.end() ? nullptr : &*link;
    };
    if (const GUILink* link = firstOf(BehaviourLinks)) return link;
    if (const GUILink* link = firstOf(EntityLinks)) return link;
    return firstOf(CategoryLinks);
}

// Only once: with two handlers, a factory would collect at the first and open its window at the second.
void EntityGUIManager::AssignWindow(EntityBase& entity) {
    if (!Player::IsCurrent(entity.GetPlayer()) || tapHandlers.contains(entity.Id())) return;
    auto* onMap = entity.GetData<ComponentMapObjectData>();
    WindowBase* window = onMap ? WindowOf(entity) : nullptr;
    // Leaves no entry in tapHandlers, so the next activation tries this entity again.
    if (!window) return;
    auto handler = Make<TapHandler>(entity, *window);
    onMap->OnSelectSecond.Add<&TapHandler::OnTap>(handler.Get());
    // The map owns the handler; the event was only given its pointer.
    tapHandlers.emplace(entity.Id(), std::move(handler));
}

void EntityGUIManager::Forget(const EntityBase& entity, bool) { tapHandlers.erase(entity.Id()); }
