#pragma once

#include "quests/steps/TutorialStage.h"

// Waits while the farm of another edition is on offer: whoever takes it needs no first lesson.
class TutorialConditionTransferAnswered : public TutorialCondition {
    OBJECT(TutorialConditionTransferAnswered, TutorialCondition)
public:
    static constexpr std::string_view Name = "Social/Transfer Answered";

protected:
    void Begin() override;
    void StageUpdate() override;
};
