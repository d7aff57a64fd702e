#pragma once

#include "quests/steps/TutorialStage.h"

// Waits until a finger comes down anywhere, also where taps are restricted.
class TutorialConditionAnyclick : public TutorialCondition {
    OBJECT(TutorialConditionAnyclick, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/AnyClick";

protected:
    void Begin() override;
};
