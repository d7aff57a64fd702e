#pragma once

#include "game_steps/units/TutorialConditionNPC.h"

// Waits until one of the characters waits with an order for which the player has everything.
class TutorialConditionQuestDone : public TutorialConditionNPC {
    OBJECT(TutorialConditionQuestDone, TutorialConditionNPC)
public:
    static constexpr std::string_view Name = "Conditions/NPCQuestReady";

    bool DropOthers = false;  // only those who can be served stay targets

protected:
    void Begin() override;

private:
    void Check();
};
