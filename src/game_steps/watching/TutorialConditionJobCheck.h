#pragma once

#include "quests/steps/TutorialStage.h"

class ComponentJobQueueData;

// Waits until the entity targets' queues have, or haven't, jobs and products. Targets without a queue don't count.
class TutorialConditionJobCheck : public TutorialCondition {
    OBJECT(TutorialConditionJobCheck, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/JobCheck";

    enum class CheckType : uint8_t { No, Yes, Any };

    CheckType GotJob = CheckType::Yes, GotDrop = CheckType::Any;
    bool OneIsEnough = true;

protected:
    void Begin() override;
    void End() override { targetedJobs.clear(); }

private:
    void Check();

    std::vector<Ref<ComponentJobQueueData>> targetedJobs;
};
ENUM(TutorialConditionJobCheck::CheckType, No, Yes, Any)
