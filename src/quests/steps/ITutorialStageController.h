#pragma once

#include "engine/object/Event.h"

namespace Engine {
class SceneObject;
}
class EntityBase;
class ITutorialStage;
class TutorialBase;
class TutorialStage;
class UndoList;

using TargetList = std::vector<Ref<EntityBase>>;
using UITargetList = std::vector<Ref<SceneObject>>;
using ConditionList = std::vector<std::function<bool()>>;

// What owns steps and plays them: a runner, or a branch.
class ITutorialStageController {
public:
    // They don't tell of every run's end, and tell of some that go on: what must be put back belongs into Undo.
    Event<ITutorialStageController&> OnStartEvent, OnStopEvent;

    virtual ~ITutorialStageController() = default;

    // Makes itself the owner of its steps, at every depth, and drops missing ones.
    virtual void RefreshLinks() = 0;
    virtual std::vector<ITutorialStage*> GetStages() const = 0;
    virtual TutorialStage* CurrentStage() const = 0;
    virtual int GetCost() const = 0;

    // The runner at the top; null for a branch that stands under none.
    virtual TutorialBase* Root() = 0;
    // A weak run lets the game be saved.
    virtual bool IsWeak() const = 0;
    virtual void SetIsWeak(bool value) = 0;
    virtual ConditionList& Conditions() = 0;

    // What steps point at, and the key under which they restrict and permit touches.
    virtual TargetList& Targets() = 0;
    virtual UITargetList& UITargets() = 0;
    virtual const Object* TargetsKey() const = 0;
    // Runs when the run really ends, also by a break or with its object.
    virtual UndoList& Undo() = 0;

    // Ends the current step and begins that one; with none of its own, the run is over.
    virtual void StateChange(TutorialStage* stage) = 0;
    virtual void TryContinue() = 0;
};
