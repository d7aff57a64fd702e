#pragma once

#include "quests/steps/TutorialStage.h"

// From here on the game may be saved while the script runs, or no longer.
class TutorialActionSetWeak : public TutorialAction {
    OBJECT(TutorialActionSetWeak, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SetWeak";

    bool IsWeak = true;

protected:
    void Begin() override;
};
