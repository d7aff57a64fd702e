#pragma once

#include "quests/orders/TaskData.h"
#include "quests/steps/TutorialStage.h"

class Tasks;

// Waits until the player has so many open orders of that kind; without a kind, of all of them.
class TutorialConditionTasksActive : public TutorialCondition {
    OBJECT(TutorialConditionTasksActive, TutorialCondition)
public:
    enum class Kind : uint8_t { Less, More, Equal, LessEqual, MoreEqual };

    static constexpr std::string_view Name = "Conditions/TasksActive";

    Ref<TaskData> TaskID;
    Kind checkType = Kind::Equal;
    int value = 0;

protected:
    void Begin() override;

private:
    void Check();
    bool Holds() const;

    Ref<Tasks> book;
};

ENUM(TutorialConditionTasksActive::Kind, Less, More, Equal, LessEqual, MoreEqual)
