#pragma once

#include "quests/steps/TutorialStage.h"

class QuestActionsOrder;
class QuestData;

// Waits until a quest is complete; without a quest, for nothing.
class TutorialConditionQuestComplete : public TutorialCondition {
    OBJECT(TutorialConditionQuestComplete, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/OnQuestComplete";

    Ref<QuestData> Quest;
    // Whether a completion before the step counts, and one during it.
    bool ExecuteIfAlreadyComplete = true, ExecuteAfterComplete = true;

    std::string Autoname() const override;

protected:
    void Begin() override;
    void End() override;

private:
    void OnQuestComplete(QuestActionsOrder& instance);
};
