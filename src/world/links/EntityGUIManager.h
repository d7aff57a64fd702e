#pragma once

#include "core/data/DatabaseCategory.h"
#include "core/data/TypeSerialized.h"
#include "engine/scene/Component.h"

class EntityBase;
class EntityData;
class WindowBase;

// Knows which window belongs to an entity, and opens it at a tap on one of the current player's that no first-stage
// handler has taken. The first matching link counts: those by behaviour, then by kind, then by category.
class EntityGUIManager : public Component {
    OBJECT(EntityGUIManager, Component)
public:
    struct GUILink {
        RECORD(GUILink)
        TypeSerialized Type;  // the window's class

        virtual ~GUILink() = default;
        virtual bool IsMatched(const EntityBase& entity) const = 0;
    };
    // Derived classes match too; without a class it matches every entity.
    struct BehaviourLink : GUILink {
        RECORD(BehaviourLink, GUILink)
        TypeSerialized Behaviour;

        BehaviourLink();
        bool IsMatched(const EntityBase& entity) const override;
    };
    struct EntityLink : GUILink {
        RECORD(EntityLink, GUILink)
        Ref<EntityData> Entity;

        bool IsMatched(const EntityBase& entity) const override;
    };
    struct CategoryLink : GUILink {
        RECORD(CategoryLink, GUILink)
        DatabaseCategory Category;

        bool IsMatched(const EntityBase& entity) const override;
    };

    // The first that woke.
    static EntityGUIManager* Instance() { return instance; }
    // The window that belongs to it, if any.
    static WindowBase* WindowOf(const EntityBase& entity);
    // Without a tap. Whether a window opened.
    static bool OpenEntityInterface(EntityBase& entity);

    // Whether entities get linked. Those that are stay so.
    void GUILinksSetActive(bool active);

    void OnWake() override;
    void OnEnable() override { GUILinksSetActive(true); }
    void OnDisable() override { GUILinksSetActive(false); }

private:
    class TapHandler;

    const GUILink* FindLink(const EntityBase& entity) const;
    void AssignWindow(EntityBase& entity);
    void Forget(const EntityBase& entity, bool isClearing);

    static inline Ref<EntityGUIManager> instance;

    std::vector<BehaviourLink> BehaviourLinks;
    std::vector<EntityLink> EntityLinks;
    std::vector<CategoryLink> CategoryLinks;

    std::unordered_map<uint64_t, Owned<Object>> tapHandlers;  // by their entities' Id
};
