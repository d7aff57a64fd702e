#pragma once

#include "quests/steps/TutorialStage.h"

class EntityRepairable;

// Waits until the first ruin among the targets stands whole; without one, for nothing.
class TutorialConditionEntityRepaired : public TutorialCondition {
    OBJECT(TutorialConditionEntityRepaired, TutorialCondition)
public:
    static constexpr std::string_view Name = "Behaviour/EntityRepairable/OnRepaired";

protected:
    void Begin() override;

private:
    bool IsWhole() const;
    void OnRepaired();

    Ref<EntityRepairable> target;
};
