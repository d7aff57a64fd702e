#pragma once

#include "quests/steps/TutorialStage.h"

// Sets how fast the targets' animators run, for good.
class TutorialActionSetAnimSpeed : public TutorialAction {
    OBJECT(TutorialActionSetAnimSpeed, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/SetAnimSpeed";

    float Speed = 1;

    std::string Autoname() const override;

protected:
    void Begin() override;
};
