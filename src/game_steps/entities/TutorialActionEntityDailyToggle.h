#pragma once

#include "quests/steps/TutorialStage.h"

// Hides or shows those of the entity targets that can be hidden by a script.
class TutorialActionEntityDailyToggle : public TutorialAction {
    OBJECT(TutorialActionEntityDailyToggle, TutorialAction)
public:
    static constexpr std::string_view Name = "Behaviour/IEntityHidden_Toggle";

    bool IsHidden = false;

protected:
    void Begin() override;
};
