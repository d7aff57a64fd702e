#pragma once

#include "quests/steps/TutorialStage.h"

// Lets the targets' town units find their ways, or walk straight, from their next leg on.
class TutorialActionUnitNavigation : public TutorialAction {
    OBJECT(TutorialActionUnitNavigation, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/UnitNavigationMode";

    bool UseNavigator = true;

protected:
    void Begin() override;
};
