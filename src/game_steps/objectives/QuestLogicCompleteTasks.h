#pragma once

#include "game_steps/objectives/OrderObjective.h"

class EntityNPC;

// Fill so many orders of one kind.
class QuestLogicCompleteTasks : public OrderObjective {
    OBJECT(QuestLogicCompleteTasks, OrderObjective)
public:
    static constexpr std::string_view Name = "Quests/NPC_CompleteTasks";
    static constexpr std::string_view Description = "Fill orders of one kind";

    Ref<TaskData> Target;
    bool IgnoreTimeouts = false;  // whoever was served asks for something new at once

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;

protected:
    bool Accepts(const TaskData* generator) const override;
    void StartListening() override;

private:
    void OnServed(EntityNPC& npc, const SharedOrder& order, bool completed);
    void OnOrderGiven(EntityNPC& npc, const SharedOrder& order);
};
