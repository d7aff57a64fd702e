#pragma once

#include "quests/steps/TutorialStage.h"

// Hides the parts of the interface for the rest of the run, or shows them whoever hides them. A script that has hidden
// any takes back both at its end; one that only shows them leaves them so until it says otherwise.
class TutorialActionMainUI : public TutorialAction {
    OBJECT(TutorialActionMainUI, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/ShowHideMainUI";

    bool Show = false;
    std::vector<std::string> Parts;  // all but these

protected:
    void Begin() override;
};
