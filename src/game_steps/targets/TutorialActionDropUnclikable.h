#pragma once

#include "quests/steps/TutorialStage.h"

// Keeps the entity targets that can be tapped.
class TutorialActionDropUnclikable : public TutorialAction {
    OBJECT(TutorialActionDropUnclikable, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/DropUnclickable";

protected:
    void Begin() override;
};
