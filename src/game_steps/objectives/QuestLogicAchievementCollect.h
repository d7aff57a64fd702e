#pragma once

#include "game_steps/objectives/ListeningObjective.h"

class Achievement;

// Take the reward of any achievement.
class QuestLogicAchievementCollect : public ListeningObjective {
    OBJECT(QuestLogicAchievementCollect, ListeningObjective)
public:
    static constexpr std::string_view Name = "Quests/AchievementCollect";
    static constexpr std::string_view Description = "Take the reward of an achievement";

    bool AbandonIfNoRewardsActive = false;  // its quest is dropped when there is none to take
    bool IsTaken = false;

    bool ShouldAbandon() override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnObjectiveStart() override;

private:
    void StartListening() override;
    void StopListening() override;
    void OnGotReward(Achievement&);
};
