#pragma once

#include "quests/orders/TaskData.h"
#include "quests/steps/TutorialStage.h"

class Tasks;

// Waits until an order of that kind is filled, by whomever; without a kind, any order.
class TutorialConditionTaskComplete : public TutorialCondition {
    OBJECT(TutorialConditionTaskComplete, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/TaskComplete";

    Ref<TaskData> TaskID;

protected:
    void Begin() override;

private:
    void OnTaskComplete(Tasks& book, const SharedOrder& order);
};
