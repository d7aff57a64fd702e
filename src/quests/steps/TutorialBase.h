#pragma once

#include "engine/scene/Component.h"
#include "quests/steps/StageController.h"

// The runner: plays its steps in order, each inside the call that completed the one before.
class TutorialBase : public Component, public StageController {
    OBJECT(TutorialBase, Component)
public:
    // These two follow the runner's own events, which a Tutorial doesn't raise.
    static inline Event<TutorialBase&> OnGlobalStartEvent, OnGlobalStopEvent;
    // With the new index, which after the last step is the count.
    static inline Event<TutorialBase&, int> OnGlobalContinueEvent;
    // The first is raised only for the first step of a run.
    static inline Event<TutorialBase&, TutorialStage&> OnGlobalStageBegin, OnGlobalStageEnd;

    // Those between their start and their stop event.
    static const std::vector<Ref<TutorialBase>>& Active();

    TutorialBase();

    // Without steps, or while it plays, it only raises OnStopEvent.
    void Begin();
    void Stop();
    // Ends the run without OnStop.
    void Break();
    // Stops without telling the subscribers of OnStopEvent, and destroys its object.
    void Destroy();
    virtual bool IsPlaying() const { return isPlaying; }
    // Another for each run, and 0 between them: what is entered in Undo while it holds will be undone.
    uint32_t RunNumber() const { return isPlaying ? runs : 0; }
    // What the ids of its branches begin with.
    virtual std::string InstancePrefix() const { return GetObject().Name().substr(0, 4); }

    void RefreshLinks() override { LinkStages(); }
    int GetCost() const override { return SumOfCosts(); }
    TutorialBase* Root() override { return this; }
    bool IsWeak() const override { return isWeak; }
    void SetIsWeak(bool value) override { isWeak = value; }
    ConditionList& Conditions() override { return conditions; }
    TargetList& Targets() override { return targets; }
    UITargetList& UITargets() override { return uiTargets; }
    const Object* TargetsKey() const override { return this; }
    void StateChange(TutorialStage* stage) override;
    // Only when the current step is complete, and the player at home.
    void TryContinue() override;

    void OnLoaded() override { AdoptChildren(GetObject()); }
    void OnEnable() override { RefreshLinks(); }
    void OnDestroy() override;

protected:
    virtual void OnBegin() { OnStartEvent(*this); }
    virtual void OnStop();

private:
    void BeginCurrentOrStop();
    void EndCurrent(Turn turn);
    void EndRun();
    void JoinActive();
    void LeaveActive();

    static inline std::vector<Ref<TutorialBase>> active;

    bool isPlaying = false, isWeak = false;
    bool isEnding = false;    // nothing that the last step does as it ends moves the run any more
    bool endWasTold = false;  // of the current step
    uint32_t runs = 0;
    ConditionList conditions;
    TargetList targets;
    UITargetList uiTargets;
};
