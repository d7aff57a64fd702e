#pragma once

#include "core/data/DatabaseCategory.h"
#include "core/text/StringHashed.h"
#include "entities/characters/EntityNPC.h"
#include "entities/characters/TutorialActionMoveReactor.h"

class IMapObject;
class NodeArea;

// A townsperson, who walks from building to building. With an order he greets at each; without one he goes inside for
// a while, where he has no view. He is never saved, and then stands in the state QUEST instead of NONE.
class EntityCitizen : public EntityNPC, public TutorialActionMoveReactor {
    OBJECT(EntityCitizen, EntityNPC)
public:
    static void Install();

    // Orders

    // Only GiveQuest with an order goes beyond it.
    static constexpr uint8_t MaxCustomers = 6;
    // Those who hold an order.
    static inline std::vector<Ref<EntityCitizen>> CurrentCustomers;
    // Seconds between two orders of the timer, which runs from an order's end until it has nobody left to give one.
    static int QuestWaitTime();
    static void StartTimer();

    const std::vector<Ref<TaskData>>& Generators() const { return generatorKinds; }
    void SetGenerators(std::vector<Ref<TaskData>> value) { generatorKinds = std::move(value); }
    virtual TaskData* MainGenerator() const;
    TaskData* GetTaskGenerator() override { return MainGenerator(); }

    virtual bool CanTakeQuest() const;
    virtual SharedOrder MakeQuest();
    void TakeQuest();
    // In place of the one he has. For none he takes a new one, if he can.
    void GiveQuest(SharedOrder order) override;
    void CompleteQuest(bool isCanceled) override;

    // Walking

    EntityBase* Target() const { return target; }
    void SetTarget(EntityBase* value);
    virtual bool TargetMatch(const EntityBase& entity) const;

    // On to his target, if he stands.
    void StartMoving() override;
    // For none he chooses another.
    virtual void StartMoving(EntityBase* destination);
    void StopMoving() override;
    void OnStop(Unit& stopped) override;
    void CancelMoving(IMapObject& dragged, const NodeArea& nodes, bool isAllowed);
    void TutorialMoveBegin() override { StopMoving(); }
    void TutorialMoveEnd() override;

    // He stops for these, and walks on afterwards.
    void PlayHello() override { PlayHello("Hello"); }
    virtual void PlayHello(std::string animName);
    virtual Routine Hello(std::string animName);
    void PlayJoy();
    Routine Joy();

protected:
    void Init() override;
    void Start() override;
    void OnDestroy(bool isClearing) override;
    EntityState OnStateChanged(EntityState asked) override;
    void OnAfterStateChanged(EntityState previous, EntityState taken) override;
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    void OnViewEnable() override;
    void OnViewDisable() override;

    // At his target; else he greets there.
    virtual bool GoesInside() const { return !Quest(); }
    // False for a stop event after which the unit goes on by itself: on the way to a door, or when he turns away.
    bool HasArrived(const Unit& stopped) const;
    // Lets go of the target, and plays one of his idle states.
    void GreetHere();

private:
    static void OnBeforeLoad();
    static void OnPlayerLoaded(Player& player, bool isFirstLoad);
    static Routine RunTimer();

    void HoldNewQuest(SharedOrder order);

    bool MayHeadFor(const EntityBase& entity) const;
    // Where he is heading, or was last: while he greets there, he has no target.
    EntityBase* Goal() const { return target ? target : targetPrevious; }
    void ChooseTarget();
    bool WalkToTarget();
    Routine RetryLater();

    void StepThroughDoor(Unit& walker) const;
    void GoInside();
    Routine ExitBuildingTimer();
    Vector3 WayOut() const;

    static inline int64_t nextTimer = 0;  // on the game clock; 0 while no order is due
    static inline RoutineHandle timer;

    std::vector<int> generators{0};                    // ids of order kinds
    std::vector<DatabaseCategory> possibleCategories;  // of what he walks to
    std::vector<StringHashed> joyAnims{"Joy1", "Joy2"};

    std::vector<Ref<TaskData>> generatorKinds;
    Ref<EntityBase> target, targetPrevious;
    RoutineHandle pauseRoutine, moveOutTimer, retryRoutine;
    bool isGoingAway = false;
};
