#pragma once

#include "quests/steps/TutorialStage.h"

class EntityCollectable;

// Waits until one of the targets is collected, whether that was its last life or not.
class TutorialConditionEntityCollected : public TutorialCondition {
    OBJECT(TutorialConditionEntityCollected, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/OnEntityCollected";

protected:
    void Begin() override;
    void End() override;

private:
    void Collected(EntityCollectable& collectable);
};
