#pragma once

#include "quests/steps/TutorialStage.h"

// Moves the entity targets to a place, or to a place beside the first of them.
class TutorialActionSetPosition : public TutorialAction {
    OBJECT(TutorialActionSetPosition, TutorialAction)
public:
    static constexpr std::string_view Name = "Entities/SetPosition";

    bool FirstEntityAsRoot = false;  // then the first stays; a single target is moved all the same
    Vector3 Position;
    Vector3 RandomOffset;  // the size of the box around that place in which each is put

protected:
    void Begin() override;
};
