#pragma once

#include "core/data/DatabaseCategory.h"
#include "engine/object/Listening.h"
#include "quests/lines/QuestLogicOf.h"
#include "state/entities/EntityDataList.h"

class ComponentJobQueueData;
class EntityJob;

// The target is Koef for each building that the player has, and a random number from MinAdd to MaxAdd more.
struct QuestLogicDoJob_Objective : Objective {
    RECORD(QuestLogicDoJob_Objective, Objective)
    float Koef = 0;
    int MinAdd = 1, MaxAdd = 3;

    int Count = 0, Progress = 0;
    Ref<EntityData> EntityType;  // the kind that was drawn

    JsonObject Serialize() const override;
    void Deserialize(const JsonObject& json) override;
};

// Start jobs, or empty buildings that have finished, so many times: at buildings of a category, or of one kind that is
// drawn from a list. Without one that the player has or could have, its quest is dropped.
class QuestLogicDoJob : public QuestLogicOf<QuestLogicDoJob_Objective> {
    OBJECT(QuestLogicDoJob, QuestLogicOf<QuestLogicDoJob_Objective>)
public:
    static constexpr std::string_view Name = "Quests/DoJob";
    static constexpr std::string_view Description = "Start jobs or collect products";

    enum class SelectionKind { ByCategory, ByType };
    enum class JobKind { BeginJob, CollectDrop };

    SelectionKind QuestKind = SelectionKind::ByType;
    DatabaseCategory Category = -1;
    EntityDataList EntityList;
    JobKind Job = JobKind::CollectDrop;
    bool RequireBonusActive = false;  // a collect counts only while the building's bonus lasts
    ItemList RewardPerAction;

    bool ShouldAbandon() override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;
    ItemList GetBonusReward() override;
    std::string GetObjectivesCorrect() override;

protected:
    void OnGenerate() override;
    void OnQuestBegin() override;
    void OnQuestEnd() override { heard.Stop(); }
    void OnObjectiveStart() override;
    void OnEnd() override;

private:
    EntityData* DrawKind() const;
    void OnDropsClaimed(ComponentJobQueueData& queue);
    void OnEnqueue(ComponentJobQueueData& queue, EntityJob&) { Count(queue); }
    void Count(const ComponentJobQueueData& queue);

    Listening heard{this};
};
ENUM(QuestLogicDoJob::SelectionKind, ByCategory, ByType)
ENUM(QuestLogicDoJob::JobKind, BeginJob, CollectDrop)
