#pragma once

#include "quests/steps/TutorialStage.h"

// Chooses the slot into which windows move the guide's panel from now on; without a key, each one's first.
class QuestActionUIBubblePosition : public TutorialAction {
    OBJECT(QuestActionUIBubblePosition, TutorialAction)
public:
    static constexpr std::string_view Name = "Misc/SetBubblePosition";

    std::string key;

    std::string Autoname() const override;

protected:
    void Begin() override;
};
