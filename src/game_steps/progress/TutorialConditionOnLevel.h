#pragma once

#include "quests/steps/TutorialStage.h"

class Player;

// Waits until the player has reached a level.
class TutorialConditionOnLevel : public TutorialCondition {
    OBJECT(TutorialConditionOnLevel, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/OnLevel";

    int Level = 1;
    bool WaitForAnimation = true;  // until the bar has shown it, too

protected:
    void Begin() override;

private:
    bool IsReached() const;
    void OnLevelUp(Player& player);
    void OnAnimationEnd();
};
