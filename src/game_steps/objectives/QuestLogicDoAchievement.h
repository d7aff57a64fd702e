#pragma once

#include "game_steps/objectives/ListeningObjective.h"

// Reach the goal of any achievement, before the quest or during it.
class QuestLogicDoAchievement : public ListeningObjective {
    OBJECT(QuestLogicDoAchievement, ListeningObjective)
public:
    static constexpr std::string_view Name = "Conditions/AchievementReady";
    static constexpr std::string_view Description = "Reach the goal of an achievement";

    // The building that stands for the achievements.
    static Sprite* AchievementsIcon();
    static void ShowAchievements(const Object* owner);

    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    void Show() override { ShowAchievements(OwnerActions()); }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void OnObjectiveStart() override { Check(); }

private:
    void StartListening() override { Check(); }

    static bool IsAnyDone();
    void Check();
    void OnReady(int);

    // Kept: taking the achievement's reward sets it the next goal, and must not cost him the quest's.
    bool isDone = false;
};
