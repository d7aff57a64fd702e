#pragma once

#include "quests/steps/TutorialBranch.h"

// Begins its linear branches at once. One that completes by itself is never ended, but its undo list runs when this
// one ends.
class TutorialParallel : public TutorialBranch {
    OBJECT(TutorialParallel, TutorialBranch)
public:
    static constexpr std::string_view Name = "Branch/Parallel";

    bool AnyIsFine = false;  // else it waits for all

    void StateChange(TutorialStage*) override {}
    void TryContinue() override;

    void OnLoaded() override;

protected:
    void Begin() override;
    void End() override;
};
