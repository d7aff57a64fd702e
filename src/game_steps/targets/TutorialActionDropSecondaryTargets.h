#pragma once

#include "quests/steps/TutorialStage.h"

// Keeps the first of the entity targets that still exists.
class TutorialActionDropSecondaryTargets : public TutorialAction {
    OBJECT(TutorialActionDropSecondaryTargets, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/DropSecondary";

protected:
    void Begin() override;
};
