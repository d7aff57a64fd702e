#pragma once

#include "quests/orders/TaskData.h"
#include "quests/steps/TutorialStage.h"

// Waits until the player has filled or refused that premade order, also before the step began.
class TutorialConditionPremadeDone : public TutorialCondition {
    OBJECT(TutorialConditionPremadeDone, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/PremadeDone";

    Ref<TaskData> TaskID;
    int PremadeID = 0;

protected:
    void Begin() override { EnableUpdate(); }
    void StageUpdate() override;
};
