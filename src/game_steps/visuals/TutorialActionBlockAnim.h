#pragma once

#include "quests/steps/TutorialStage.h"

// Switches the targets' animators on or off, for good.
class TutorialActionBlockAnim : public TutorialAction {
    OBJECT(TutorialActionBlockAnim, TutorialAction)
public:
    static constexpr std::string_view Name = "Visual/AllowAnim";

    bool IsEnabled = true;

    std::string Autoname() const override;

protected:
    void Begin() override;
};
