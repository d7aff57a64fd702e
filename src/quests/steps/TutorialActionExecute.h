#pragma once

#include "quests/steps/TutorialStage.h"

// Calls what the code that added it has set.
class TutorialActionExecute : public TutorialAction {
    OBJECT(TutorialActionExecute, TutorialAction)
public:
    Callback<> Action;

protected:
    void Begin() override;
};
