#pragma once

#include "quests/steps/TutorialStage.h"

// Hides the parts of the interface for the rest of the run, or shows them whoever hides them, until the same script
// says otherwise.
class TutorialActionMainUI : public TutorialAction {
    OBJECT(TutorialActionMainUI, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/ShowHideMainUI";

    bool Show = false;
    std::vector<std::string> Parts;  // all but these

protected:
    void Begin() override;
};
