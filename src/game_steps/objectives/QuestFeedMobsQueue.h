#pragma once

#include "game_steps/objectives/ListeningObjective.h"
#include "quests/orders/QuestInfo.h"
#include "state/entities/EntityDataList.h"

class EntityNPC;

// Serve customers who come one after another. Whoever's order is filled, the next one comes.
class QuestFeedMobsQueue : public ListeningObjective {
    OBJECT(QuestFeedMobsQueue, ListeningObjective)
public:
    static constexpr std::string_view Name = "Quests/CompleteTasksQueue";
    static constexpr std::string_view Description = "Serve a queue of customers";

    EntityDataList MobQueue;
    Vector3 Position;  // where they appear
    int Progress = 0;

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnObjectiveStart() override;

private:
    void StartListening() override;
    void StopListening() override;

    bool IsOver() const { return Progress >= std::ssize(MobQueue); }
    void OnServed(EntityNPC& npc, const SharedOrder&, bool completed);
    void Call();

    Ref<EntityBase> customer;
};
