#pragma once

#include "engine/scene/Spawned.h"
#include "quests/ITaskUser.h"
#include "state/entities/EntityBase.h"

class ComponentMapObjectData;
class Tasks;
class Unit;

// The base of characters that walk with a Unit and carry at most one order. A kind has a map component, and its view,
// which comes from the pool "Mobs", a MapObject.
class EntityNPC : public EntityBase, public ITaskUser {
    OBJECT(EntityNPC, EntityBase)
public:
    static constexpr std::string_view PoolName = "Mobs";

    // At its destruction it has given up its order, unless the map is being cleared.
    static inline Event<EntityNPC&> OnNPCCreate, OnNPCDestroy;
    // Both may come with no order.
    static inline Event<EntityNPC&, const SharedOrder&> OnGlobalQuestChanged, OnQuestRemind;
    // The first subscriber of these two raises the global twin. The flag is false for a rejected order.
    Event<EntityNPC&, const SharedOrder&, bool> OnQuestComplete;
    static inline Event<EntityNPC&, const SharedOrder&, bool> OnGlobalQuestComplete;
    // Derived classes raise it.
    Event<EntityNPC&> OnArrived;
    static inline Event<EntityNPC&> OnGlobalArrived;

    const SharedOrder& Quest() const { return quest; }
    void SetQuest(SharedOrder value);
    // None without a view.
    Unit* GetUnit() const;
    ComponentMapObjectData* GetMap() const { return map; }
    void SetMap(ComponentMapObjectData* value) { map = value; }

    // The order

    std::vector<SharedOrder> GetTasks() override;
    TaskData* GetTaskGenerator() override { return nullptr; }
    virtual bool IsWaitingForQuest() const { return quest && CurrentEntityState() == EntityState::QUEST; }
    virtual void GiveQuest(SharedOrder /*order*/) {}
    // The book has closed the order.
    virtual void CompleteQuest(bool /*isCanceled*/) { SetQuest(nullptr); }

    // Pays the rewards; the caller has taken what was asked for. Both are false without an order.
    bool TryCompleteQuest();
    bool TryRejectQuest();
    // Only in the book: Quest stays.
    void CancelQuest();

    // Walking

    virtual bool CanMove() const;
    // Here it only reminds of the order.
    virtual void StartMoving();
    virtual void StopMoving();
    // Every stop event of the unit; Unit::LastStop tells which kind it is.
    virtual void OnStop(Unit& stopped);
    virtual void PlayHello() {}
    // Whether OnStop is called. It is attached at most once, and with each new view.
    void ApplyOnStop();
    void DisapplyOnStop();

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    void ViewObjectDestructor(EntityView& leaving) override;
    void OnViewEnable() override { ApplyOnStop(); }
    // The unit is none afterwards.
    void OnViewDisable() override;

    // From where the rewards fly; none while it isn't seen.
    virtual SceneObject* RewardSource() const { return ViewGameObject(); }
    // Of its own player.
    Tasks& OrderBook() const;
    void RemindOfQuest();

    Spawned<Unit> unit;
    // The entity's own component, which stays readable as long as it does.
    ComponentMapObjectData* map = nullptr;

private:
    enum class OrderEnd { Filled, Refused };

    void PayRewards(const QuestInfo& order);
    void EndQuest(const SharedOrder& order, OrderEnd end);
    static void ForwardQuestComplete(EntityNPC& npc, const SharedOrder& order, bool completed);
    static void ForwardArrived(EntityNPC& npc) { OnGlobalArrived(npc); }

    SharedOrder quest;
    SharedOrder closingQuest;  // while the book's listeners hear of its end
};
