/*
 * Declares a script step that gives its entity targets one and the same state.
 */
#pragma once

#include "quests/steps/TutorialStage.h"
#include "state/entities/EntityState.h"

// Puts the entity targets into a state.
class TutorialActionChangeState : public TutorialAction {
    OBJECT(TutorialActionChangeState, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/ChangeState";

    // NONE is set like any other state; it does not mean that the target is left as it is.
    EntityState NewState = EntityState::NONE;

protected:
    void Begin() override;
};
