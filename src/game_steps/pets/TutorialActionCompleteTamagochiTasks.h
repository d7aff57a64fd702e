#pragma once

#include "quests/steps/TutorialStage.h"

class MetricSettings;

// Meets the needs of the first pet among the targets without taking anything, or nearly: then each lacks a little.
class TutorialActionCompleteTamagochiTasks : public TutorialAction {
    OBJECT(TutorialActionCompleteTamagochiTasks, TutorialAction)
public:
    static constexpr std::string_view Name = "Behaviour/Tamagochi/CompleteTasks";

    enum class CompletingTasksMode : int32_t { Full, LeftOne };

    CompletingTasksMode mode = CompletingTasksMode::Full;

protected:
    void Begin() override;

private:
    void Meet(MetricSettings& metric) const;
    void Feed(MetricSettings& metric) const;
    void Warm(MetricSettings& metric) const;
    void Stroke(MetricSettings& metric) const;
};
ENUM(TutorialActionCompleteTamagochiTasks::CompletingTasksMode, Full, LeftOne)
