#pragma once

#include "game_steps/units/TutorialConditionNPC.h"
#include "quests/orders/QuestInfo.h"

// Waits until the order of one of the characters is filled. A rejected one doesn't count.
class TutorialConditionCitizenQuestDone : public TutorialConditionNPC {
    OBJECT(TutorialConditionCitizenQuestDone, TutorialConditionNPC)
public:
    static constexpr std::string_view Name = "Conditions/QuestCompleteNPC";

protected:
    void Begin() override;

private:
    void OnSold(EntityNPC& npc, const SharedOrder& order, bool isComplete);
};
