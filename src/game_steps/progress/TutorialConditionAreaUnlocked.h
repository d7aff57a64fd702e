#pragma once

#include "quests/steps/TutorialStage.h"

class Area;

// Waits until an area of the map is open.
class TutorialConditionAreaUnlocked : public TutorialCondition {
    OBJECT(TutorialConditionAreaUnlocked, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/AreaUnlocked";

    int AreaIndex = -1;

protected:
    void Begin() override;

private:
    void OnUnlocked(Area& area, bool unlocked);
};
