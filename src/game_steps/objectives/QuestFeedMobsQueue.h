#pragma once

#include "game_steps/objectives/CountingObjective.h"
#include "quests/orders/QuestInfo.h"
#include "state/entities/EntityDataList.h"

class EntityNPC;

// Serve customers who come one after another. Whoever's order is filled, the next one comes.
class QuestFeedMobsQueue : public CountingObjective {
    OBJECT(QuestFeedMobsQueue, CountingObjective)
public:
    static constexpr std::string_view Name = "Quests/CompleteTasksQueue";
    static constexpr std::string_view Description = "Serve a queue of customers";

    EntityDataList MobQueue;
    Vector3 Position;  // where they appear

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;

protected:
    void OnObjectiveStart() override;

private:
    void StartListening() override;

    int Goal() const override { return int(MobQueue.size()); }
    void OnServed(EntityNPC& npc, const SharedOrder&, bool completed);
    void Call();

    Ref<EntityBase> customer;
};
