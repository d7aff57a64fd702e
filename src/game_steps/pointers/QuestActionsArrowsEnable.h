#pragma once

#include "quests/steps/TutorialStage.h"

// Shows or hides its script's pointer, and the later ones of this run.
class QuestActionsArrowsEnable : public TutorialAction {
    OBJECT(QuestActionsArrowsEnable, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/ArrowsEnable";

    bool IsVisible = true;

protected:
    void Begin() override;
};
