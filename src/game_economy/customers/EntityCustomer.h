#pragma once

#include "entities/characters/EntityNPC.h"
#include "entities/characters/TutorialActionMoveReactor.h"
#include "quests/lines/UnlockConditionQuests.h"
#include "town/units/UnitPath.h"

class ComponentAnimatorData;
class TaskData;

// Somebody who walks into town with an order, waits for it at a counter and walks away again. CustomerSpawner tells him
// both ways, and rations the visits. His states:
//   AWAY                   out of town until his next visit
//   MOVE_IN, QUEST         on his way to the counter, and there with his order; MOVE is the same as QUEST
//   MOVE_OUT, MOVE_OUT_SAD on his way out after his order, and turned away without one
//   ATTACK, IDLE, STATIC   a script holds him still, with an order and without
class EntityCustomer : public EntityNPC, public TutorialActionMoveReactor {
    OBJECT(EntityCustomer, EntityNPC)
public:
    static void Install();

    // Every live one, of all farms.
    static inline std::vector<Ref<EntityCustomer>> Customers;
    // Calls those in who may come, until the counter is full.
    static void GiveQuests();
    // Seconds from an order's end until he may come again.
    static int QuestWaitTime();

    // He is seen in town at all.
    bool IsShowAllowed() const { return ShowRequired->IsUnlocked(); }

    // The order

    TaskData* Generator() const;
    void SetGenerator(TaskData* value);
    TaskData* GetTaskGenerator() override;
    // The second of the game clock before which he takes no order.
    int64_t NextTime() const { return nextTimer; }

    virtual bool CanTakeQuest() const;
    bool IsWaitingForQuest() const override;
    void GenerateQuest();
    // A script's wish. He makes the order himself, and holds it also where he was made to stand still.
    void GiveQuest(SharedOrder order) override;
    void CompleteQuest(bool isCanceled) override;

    // The next visit, which is queued while he is away.
    void StartTimer(bool reset);
    void ResetTimer();
    void StopTimer();
    void OnTimer();

    // Walking

    void SetPath(const UnitPath& counter, const UnitPath& walking);
    bool CanMove() const override;
    void StartMoving() override;
    void OnStop(Unit& stopped) override;
    void EnabledLocalAvoidance(bool enabled);
    // He stops for these, and walks on afterwards.
    void PlayHello() override;
    void PlayHappy();
    void TutorialMoveBegin() override {}
    void TutorialMoveEnd() override {}

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    EntityState OnStateChanged(EntityState asked) override;
    void OnAfterStateChanged(EntityState previous, EntityState taken) override;
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    void OnViewDisable() override;

    // With a token for it, should the pool be empty.
    void TakeQuestAnew(bool withToken);

    int generator = -1;  // the id of an order kind
    bool AwayInvisible = true;
    // To be seen at all, and to bring orders.
    Owned<UnlockConditionQuests> ShowRequired = Make<UnlockConditionQuests>();
    Owned<UnlockConditionQuests> QuestRequired = Make<UnlockConditionQuests>();

    UnitPath walkPath, questPath;
    ComponentAnimatorData* anim = nullptr;
    int64_t nextTimer = 0;

private:
    static void OnCreated(EntityNPC& npc);
    static void OnDestroyed(EntityNPC& npc);

    void OnShowUnlocked();
    bool MayBeCalled() const;

    void StandStill();
    void TakeScriptedOrder();
    void WaitAtCounter(EntityState previous);
    void GoAway();
    void WalkIn();
    void WalkOut(EntityState previous, EntityState taken);

    void Wander(const UnitPath& path);
    // Puts the new view into that waypoint, and lets it wander on from there.
    void PlaceAt(const UnitPath& path, UnitPathPosition& waypoint);
    void SetClickable(bool clickable);
    void PlayPuff() const;
    void PlayState(std::string_view state);
    Routine PlayStateAndGo(std::string state);

    Ref<TaskData> generatorKind;
    RoutineHandle stateRoutine;
    bool isClearing = false;
};
