#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/entities/EntityState.h"

// Waits until the entity targets are in a state.
class TutorialConditionEntityState : public TutorialCondition {
    OBJECT(TutorialConditionEntityState, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/IsEntityState";

    EntityState TargetState = EntityState::NONE;
    bool AnyIsFine = true;
    bool DropOthers = false;  // only those in that state stay targets

protected:
    void Begin() override;

private:
    bool IsInState(const EntityBase* target) const;
    bool Holds();
    void Succeed();
    void OnStateChanged();
};
