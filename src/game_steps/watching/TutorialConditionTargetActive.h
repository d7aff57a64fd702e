#pragma once

#include "quests/steps/TutorialStage.h"

// Waits until the targets are there to be seen: interface targets active, entities with a view. Without targets it
// waits for nothing.
class TutorialConditionTargetActive : public TutorialCondition {
    OBJECT(TutorialConditionTargetActive, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/TargetActive";

    bool AnyIsFine = true;

protected:
    void Begin() override;
    void End() override { StopAllRoutines(); }

private:
    bool Holds();
    Routine Wait();
};
