#pragma once

#include "quests/steps/TutorialStage.h"

class EntityTamagochi;
class MetricSettings;

// Waits until that need of a pet among the targets is met. One that a pet doesn't have counts as met.
class TutorialConditionsMetricComplete : public TutorialCondition {
    OBJECT(TutorialConditionsMetricComplete, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/Tamagochi/MetricsComplete";

    int metricNum = 0;  // its place in the pet's list

protected:
    void Begin() override;

private:
    bool IsMet(const EntityTamagochi& pet) const;
    void OnMetricsStateChanged(EntityTamagochi& pet, MetricSettings&);
};
