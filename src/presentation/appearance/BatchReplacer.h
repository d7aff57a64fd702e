#pragma once

#include "presentation/appearance/BatchAnimatorBase.h"

class UITweener;

// Turns the children of Source into those of Target. Two that stand at one place are swapped at once; the other old
// ones shrink away and the other new ones pop in, a few at a time.
class BatchReplacer : public BatchAnimatorBase {
    OBJECT(BatchReplacer, BatchAnimatorBase)
public:
    enum class StepKind { Disable, Enable, Replace };
    struct Step {
        RECORD(Step)
        StepKind Kind = StepKind::Disable;
        Ref<SceneObject> TargetA, TargetB;
    };

    RoutineHandle Show() override { return StartRoutine(ReplaceAll()); }

    void OnLoaded() override;
    void OnEnable() override;

private:
    struct Shrunk {
        Ref<UITweener> tween;
        Vector3 scaleBefore;
    };

    void Plan();
    Routine ReplaceAll();
    void ShrinkAway(SceneObject& target);
    void UndoShrinking();

    Ref<SceneObject> Source, Target;
    float Time = 0.2f;  // the pause after each group
    int PausePer = 5;
    std::vector<Step> Steps;  // planned when loaded, unless data has them

    std::vector<Shrunk> shrunk;
};
ENUM(BatchReplacer::StepKind, Disable, Enable, Replace)
