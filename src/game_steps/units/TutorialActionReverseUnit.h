#pragma once

#include "quests/steps/TutorialStage.h"

// Turns the characters among the targets to a side.
class TutorialActionReverseUnit : public TutorialAction {
    OBJECT(TutorialActionReverseUnit, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/FaceDirection";

    bool IsReversed = true;  // to the right

protected:
    void Begin() override;
};
