#pragma once

#include "quests/steps/TutorialStage.h"

// Takes away the guide's panel, and the speech bubbles of its script and of nobody.
class TutorialStageDialogClose : public TutorialAction {
    OBJECT(TutorialStageDialogClose, TutorialAction)
public:
    static constexpr std::string_view Name = "Windows/DialogClose";

    bool Weak = false;    // spares a line that the panel has shown in this frame
    bool Forced = false;  // spares nothing, not even the bubbles of other scripts

protected:
    void Begin() override;
};
