#pragma once

#include "quests/steps/TutorialStage.h"

class Player;

// Waits until the player, at that level, has gathered that share of what it takes to complete it. Only a gain is
// looked at, never what he holds already.
class TutorialConditionGotExpPercent : public TutorialCondition {
    OBJECT(TutorialConditionGotExpPercent, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/GotExp";

    int level = 0, percent = 0;

protected:
    void Begin() override;

private:
    void OnLevelUp(Player& player);
    void OnItemsUpdate(int id, double change, SceneObject* source);
};
