#pragma once

#include "quests/steps/TutorialStage.h"

// Gives the player experience, up to a level if need be. Today's lessons give it like goods, by TutorialActionGiveItem.
class TutorialActionGiveExp : public TutorialAction {
    OBJECT(TutorialActionGiveExp, TutorialAction)
public:
    static constexpr std::string_view Name = "Player/GiveEXP";

    // That much; what he lacks for a level, or for the next; or so much that he has that percentage of what completing
    // his level takes, or that count.
    enum class Type { ExactValue, ToLevel, ToNextLevel, ToPercentage, ToExactValue };

    Type GiveType = Type::ToNextLevel;
    int Level = -1;
    int GiveExp = 0;
    bool WaitForAnim = true;  // until the bar has shown it

protected:
    void Begin() override;

private:
    double Amount() const;
};
ENUM(TutorialActionGiveExp::Type, ExactValue, ToLevel, ToNextLevel, ToPercentage, ToExactValue)
