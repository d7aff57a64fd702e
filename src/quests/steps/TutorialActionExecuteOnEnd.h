#pragma once

#include "quests/steps/TutorialStage.h"

class Tutorial;

// Begins a tutorial when the root raises its stop event: a quest stage does whenever it stops, a tutorial only when it
// refuses to begin. Of several under one root, the last one counts.
class TutorialActionExecuteOnEnd : public TutorialAction {
    OBJECT(TutorialActionExecuteOnEnd, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/ExecuteOnEnd";

    Ref<Tutorial> Actions;

protected:
    void Begin() override;
};
