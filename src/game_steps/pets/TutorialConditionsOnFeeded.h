#pragma once

#include "quests/steps/TutorialStage.h"

class EntityTamagochi;
class MetricSettings;

// Waits until a pet among the targets is fed or stroked.
class TutorialConditionsOnFeeded : public TutorialCondition {
    OBJECT(TutorialConditionsOnFeeded, TutorialCondition)
public:
    static constexpr std::string_view Name = "Behaviour/Tamagochi/OnFeeded";

protected:
    void Begin() override;

private:
    void OnMetricsStateChanged(EntityTamagochi& pet, MetricSettings&);
};
