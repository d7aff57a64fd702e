/*
 * A script step that sets off the festival fireworks and has no settings.
 */
#pragma once

#include "quests/steps/TutorialStage.h"

class TutorialActionPlayFireworks : public TutorialAction {
    OBJECT(TutorialActionPlayFireworks, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/Fireworks";

protected:
    void Begin() override;
};
