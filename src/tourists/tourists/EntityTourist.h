#pragma once

#include "entities/characters/EntityNPC.h"

class BubblePresent;
class ComponentJobQueueData;
class EntityTouristController;
class IMapObject;
class ITouristSpot;
class ITouristTarget;

// A visitor from the train. He strolls, is sent to the attractions that he asks for, has no view while he is inside,
// and leaves a present when he has seen them all. He holds an order exactly from being sent until he comes out.
class EntityTourist : public EntityNPC {
    OBJECT(EntityTourist, EntityNPC)
public:
    struct Request {
        Ref<EntityData> Target;
        bool IsComplete = false;
    };

    // His stay inside begins when his order is paid. The instance event comes first.
    static inline Event<EntityTourist&> OnGlobalTimerStarted, OnGlobalTimerComplete, OnPresentTaken;
    Event<> OnTimerComplete;

    EntityTouristController* Owner() const;
    void SetTouristController(EntityTouristController* value);
    const std::vector<Request>& Requests() const { return requests; }
    // It runs while he is inside on a paid order.
    ComponentJobQueueData* Job() const { return job; }
    // Where he is, or walks to.
    EntityBase* CurrentTarget() const;
    ITouristSpot* CurrentSpot() const;
    bool IsPresentReady() const;
    // Whatever state says so: he takes no orders any more, and is gone when he arrives.
    bool IsGoingHome() const { return CurrentEntityState() == GoingHome; }
    // As the player reads it.
    std::string Name() const;

    // Sends him there. Nothing for no target, or when his present is ready.
    void TakeQuest(ITouristTarget* target);
    // To where his order leads him; false without one. At once puts him there.
    bool TrySendToQuest(bool instant);
    // His order is paid.
    void StartJob();
    void TakePresent();
    // Home.
    void Leave(bool askConfirmation);
    void WalkAround();
    void FreeCurrentTarget();
    void RefreshBubble();
    // What he had booked is gone.
    void LoseTarget();

    void CompleteQuest(bool isCanceled) override;
    void StartMoving() override;
    void OnStop(Unit& stopped) override;

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;
    void AfterDeserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void Start() override;
    void OnDestroy(bool isClearing) override;
    EntityState OnStateChanged(EntityState asked) override;
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    void OnViewEnable() override;
    void OnViewDisable() override;
    SceneObject* RewardSource() const override;

private:
    static constexpr EntityState GoingHome = EntityState::ATTACK;

    bool OnTap(bool isOwn);
    void OnOrderRejected(const SharedOrder& rejected);
    void OnJobFinished();
    void OnTargetDragged(IMapObject* dragged);

    void WalkTo(Vector3 point);
    void Arrive();
    Routine Stroll();
    // Cancelled without a walk afterwards.
    void DropQuest();
    Request* VisitedRequest();
    void AskForTargets();
    void ReadRequests(const JsonArray& saved);

    Ref<EntityTouristController> owner;
    ComponentJobQueueData* job = nullptr;
    std::vector<Request> requests;
    Ref<ITouristSpot> currentTarget;
    Ref<BubblePresent> present;
    RoutineHandle walkRoutine;
};
