#pragma once

#include "quests/orders/TaskData.h"
#include "quests/steps/TutorialStage.h"

// The premade orders of that kind can all be given again.
class TutorialActionResetPremades : public TutorialAction {
    OBJECT(TutorialActionResetPremades, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/ResetPremades";

    Ref<TaskData> Data;

protected:
    void Begin() override;
};
