#pragma once

#include "presentation/appearance/BatchAnimatorBase.h"

// Reveals hidden objects a few at a time. Where data names none, they are its object's children.
class BatchShower : public BatchAnimatorBase {
    OBJECT(BatchShower, BatchAnimatorBase)
public:
    Event<BatchShower&> OnFinish;

    RoutineHandle Show() override { return StartRoutine(RevealAll()); }
    std::span<const Ref<SceneObject>> GetTargets() const override { return Targets; }

    void OnLoaded() override;
    void OnEnable() override;

private:
    Routine RevealAll();

    std::vector<Ref<SceneObject>> Targets;
    float Time = 0.2f;  // the pause after each group
    int PausePer = 5;
};
