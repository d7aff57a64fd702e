#pragma once

#include "quests/steps/TutorialStage.h"

class EntityBase;

// Waits until one of the entity targets is destroyed.
class TutorialConditionEntityDestroyed : public TutorialCondition {
    OBJECT(TutorialConditionEntityDestroyed, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/EntityDestroyed";

protected:
    void Begin() override;

private:
    void OnEntityDestroy(EntityBase& entity, bool isClearing);
};
