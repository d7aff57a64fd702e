#pragma once

#include "game_steps/Comparison.h"
#include "quests/orders/TaskData.h"
#include "quests/steps/TutorialStage.h"

class Tasks;

// Waits until the player has so many open orders of that kind; without a kind, of all of them.
class TutorialConditionTasksActive : public TutorialCondition {
    OBJECT(TutorialConditionTasksActive, TutorialCondition)
public:
    using Kind = Comparison;

    static constexpr std::string_view Name = "Conditions/TasksActive";

    Ref<TaskData> TaskID;
    Kind checkType = Kind::Equal;
    int value = 0;

protected:
    void Begin() override;

private:
    void Check();
    bool IsReached() const;

    Ref<Tasks> book;
};
