#pragma once

#include "quests/steps/TutorialStage.h"

// Empties either list of targets, or both.
class TutorialActionClearTarget : public TutorialAction {
    OBJECT(TutorialActionClearTarget, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/Clear";

    bool ClearEntities = true, ClearUIs = true;

protected:
    void Begin() override;
};
