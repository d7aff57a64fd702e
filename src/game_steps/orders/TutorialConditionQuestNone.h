#pragma once

#include "quests/orders/QuestInfo.h"
#include "quests/steps/TutorialStage.h"

class EntityNPC;

// Waits while the first character among the targets has a premade order, until the one with that identifier has none.
class TutorialConditionQuestNone : public TutorialCondition {
    OBJECT(TutorialConditionQuestNone, TutorialCondition)
public:
    static constexpr std::string_view Name = "Conditions/NoQuests";

    int npcID = 0;

protected:
    void Begin() override;

private:
    void OnQuestChanged(EntityNPC& npc, const SharedOrder& order);
};
