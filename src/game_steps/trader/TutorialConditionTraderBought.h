#pragma once

#include "quests/steps/TutorialStage.h"

// Waits until something is bought from the first trader among the targets; without one, for ever.
class TutorialConditionTraderBought : public TutorialCondition {
    OBJECT(TutorialConditionTraderBought, TutorialCondition)
public:
    static constexpr std::string_view Name = "Behaviour/EntityTrader/OnBought";

protected:
    void Begin() override;
};
