#pragma once

#include "tourists/clickers/ClickerCatalogue.h"

class PlayerItems;
class QuestActionsOrder;

// Fills the map with the collectables of each group whose time has come, and decides, pays and counts every collect.
// Three limits hold together: an area's MaxCount, a group's, and the collects that ClickerSavedata has outstanding.
class ClickerManager : public ClickerCatalogue {
    OBJECT(ClickerManager, ClickerCatalogue)
public:
    // The newest; null when there is none.
    static ClickerManager* Instance() { return instance; }

    // Before each collect everybody is asked, and all must agree. The element is the entity, or the object's Info.
    static inline Hook<bool(ClickerGroup&, Object* /*element*/, SceneObject*)> OnClicked;

    // Every group spawns what it may.
    void Activate();
    void Activate(EntityGroup& group, const EntityClicker* exclude = nullptr);
    void Activate(PrefabGroup& group);
    void Activate(const EntityClicker& entity);
    void Activate(const EntityData& kind, const EntityClicker* exclude);
    void ActivateAuto(ClickerGroup* group);
    // One attempt in one of its areas.
    void ActivateOne(PrefabGroup& group);
    // One of its objects is gone.
    void Deactivate(ClickerGroup* group);

    // The local player has its level and its quest.
    static bool ConditionsHold(const ClickerGroup& group);
    // The same; a group that lacks only its quest is activated when that begins.
    bool CheckConditions(ClickerGroup& group);

    // Whether it may be collected; if so, the group's drop has been paid and the collect counted.
    bool DoClick(EntityClicker& entity);
    bool DoClick(ClickerObject& object);
    // All or nothing. What doesn't fit is lost, and the player is told.
    static void PayDrop(PlayerItems& items, const ItemList& drop, SceneObject* source);

    // Counts down to the group's next collectable, on the caller's object. Silent when no collect is outstanding.
    static Routine ShowAppearTimer(Ref<PrefabGroup> group);

private:
    void OnWake() override;
    void OnStart() override;
    void DoClear();
    void TryLaunch(QuestActionsOrder&, bool);
    EntityGroup* FindGroupOrWarn(const EntityData& kind) const;
    void Settle(ClickerGroup& group, SceneObject* source);

    static inline Ref<ClickerManager> instance;

    std::vector<Ref<ClickerGroup>> subscribed;
    std::vector<size_t> indexList;
};
