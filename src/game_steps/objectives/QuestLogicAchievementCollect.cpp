/*
 * Completes when the player takes the reward of an achievement, which it hears from the current
 * AchievementManager. ShouldAbandon tells when there is no reward left to wait for. The icon and
 * the window come from QuestLogicDoAchievement.
 */
#include "game_steps/objectives/QuestLogicAchievementCollect.h"

#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_steps/achievements/AchievementManager.h"
#include "game_steps/objectives/QuestLogicDoAchievement.h"

FIELDS(QuestLogicAchievementCollect, AbandonIfNoRewardsActive)
CONSTANTS(QuestLogicAchievementCollect, Name, Description)

bool QuestLogicAchievementCollect::ShouldAbandon() {
    if (isComplete) return false;
    AchievementManager* manager = AchievementManager::Current();
    // With this flag a missing manager drops the quest too, while without the flag the return
    // below keeps it in that case.
    if (AbandonIfNoRewardsActive) return !manager || manager->GetDoneAchievementLevel() < 0;
    // Whoever has had every reward can't take one more.
    return manager && std::ranges::all_of(manager->Achivements(), [](const Achievement* achievement) {
               // Empty entries pass as taken, and so does an empty list, since all_of holds when
               // there is nothing to test.
               return !achievement || achievement->RewardDone;
           });
}

void QuestLogicAchievementCollect::StartListening() {
    if (AchievementManager* manager = AchievementManager::Current())
        heard.To<&QuestLogicAchievementCollect::OnGotReward>(manager->OnGotReward);
}

void QuestLogicAchievementCollect::OnGotReward(Achievement&) {
    // The exchange sets the flag and returns its old value, so a second reward stops here and
    // Complete() isn't called again.
    if (std::exchange(isComplete, true)) return;
    OnProgressUpdate();
    Complete();
}

std::optional<QuestActions::Objective> QuestLogicAchievementCollect::GetObjectivesInfo() {
    return QuestActions::Objective(this, Language::Get("QuestAchievementCollect"),
                                   QuestLogicDoAchievement::AchievementsIcon(), isComplete);
}

void QuestLogicAchievementCollect::Show() { QuestLogicDoAchievement::ShowAchievements(OwnerActions()); }
