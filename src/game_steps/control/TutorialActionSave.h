#pragma once

#include "quests/steps/TutorialStage.h"

// Saves now, whoever vetoes it: also in the middle of a strong lesson.
class TutorialActionSave : public TutorialAction {
    OBJECT(TutorialActionSave, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SaveGame";

protected:
    void Begin() override;
};
