#pragma once

#include "quests/steps/TutorialStage.h"

// Sets the speed of the targets' units. A pooled view forgets it when it goes back.
class TutorialActionUnitSpeed : public TutorialAction {
    OBJECT(TutorialActionUnitSpeed, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/UnitSetSpeed";

    float Speed = 1;

protected:
    void Begin() override;
};
