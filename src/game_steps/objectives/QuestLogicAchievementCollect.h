#pragma once

#include "game_steps/objectives/OnceObjective.h"

class Achievement;

// Take the reward of any achievement.
class QuestLogicAchievementCollect : public OnceObjective {
    OBJECT(QuestLogicAchievementCollect, OnceObjective)
public:
    static constexpr std::string_view Name = "Quests/AchievementCollect";
    static constexpr std::string_view Description = "Take the reward of an achievement";

    bool AbandonIfNoRewardsActive = false;  // its quest is dropped when there is none to take

    QuestLogicAchievementCollect() : OnceObjective("d") {}
    bool ShouldAbandon() override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override;

private:
    void StartListening() override;
    void OnGotReward(Achievement&);
};
