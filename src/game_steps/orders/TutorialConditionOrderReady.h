#pragma once

#include "quests/steps/TutorialStage.h"

class EntityBoard;

// Waits until the first order board among the targets has pay to collect; without one, for nothing.
class TutorialConditionOrderReady : public TutorialCondition {
    OBJECT(TutorialConditionOrderReady, TutorialCondition)
public:
    static constexpr std::string_view Name = "Behaviour/EntityBoard_GotReward";

protected:
    void Begin() override;

private:
    void OnAvailable();

    Ref<EntityBoard> target;
};
