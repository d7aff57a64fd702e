/*
 * Starts the counting of the achievements, saves and loads their state, and announces the highest
 * rung that can be claimed. OnStart makes the first manager the instance, lets its achievements
 * listen, and sends the first notification a frame later. From then on claims, progress, level-ups
 * and loads lead to Notification, which compares the result with prevCheckedLevel and speaks up
 * only on a change.
 */
#include "game_steps/achievements/AchievementManager.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "state/entities/EntityData.h"

FIELDS(AchievementManager, achievementBuildingId, appearLevel, achivements)
METHODS(AchievementManager, ShowUnlockMessage)

static std::string SavedKey(size_t place, std::string_view what) { return Format("{0}_{1}", place, what); }

void AchievementManager::OnWake() {
    for (Achievement* achievement : achivements)
        if (achievement) achievement->OnGotReward.AddOnce<&AchievementManager::TellReward>(this);
}

void AchievementManager::OnStart() {
    if (instance) return;
    instance = this;
    SetupAchievements();
    StartRoutine(BeginNotifying());
}

void AchievementManager::SetupAchievements() {
    for (Achievement* achievement : achivements)
        if (achievement) achievement->Listen(*this);
    achievementsLoaded = true;
}

Routine AchievementManager::BeginNotifying() {
    // The frame's delay gives others that start along with this one time to subscribe before the
    // first announcement.
    co_await NextFrame();
    Notification();
    // A level-up can reach appearLevel, and rewards earned before that are then announced.
    Player::OnLevelUp.AddOnce<&AchievementManager::Notification>(this);
}

void AchievementManager::ShowUnlockMessage() {
    if (!IsUnlocked()) Messages::Show(Language::Get("Level_needed", appearLevel), 1);
}

// The highest, not the first: with rungs 0 and 2 claimable in two achievements, it gives 2.
int AchievementManager::GetDoneAchievementLevel() const {
    int highest = -1;
    for (const Achievement* achievement : achivements)
        if (achievement && achievement->CanClaim()) highest = std::max(highest, achievement->level);
    return highest;
}

void AchievementManager::Notification() {
    // Returns before prevCheckedLevel is touched, so what is ready now is still announced once
    // this passes.
    if (!Player::IsAtHome() || !IsUnlocked()) return;
    const int ready = GetDoneAchievementLevel();
    // The new value is stored before the event goes out, so a listener that calls back in here
    // finds no change.
    if (std::exchange(prevCheckedLevel, ready) != ready) OnAchievementReady(ready);
}

JsonObject AchievementManager::Serialize() {
    JsonObject json;
    // An empty place is skipped but keeps its number: the third achievement is saved as 2_p, 2_l
    // and 2_r even if the second is missing. Inserting or reordering would hand saved progress to
    // the wrong achievement.
    for (size_t i = 0; i < achivements.size(); ++i) {
        const Achievement* achievement = achivements[i];
        if (!achievement) continue;
        json.Set(SavedKey(i, "p"), achievement->progress);
        json.Set(SavedKey(i, "l"), achievement->level);
        json.Set(SavedKey(i, "r"), achievement->RewardDone);
    }
    return json;
}

void AchievementManager::Deserialize(const JsonObject& json) {
    if (!Player::IsAtHome()) return;
    for (size_t i = 0; i < achivements.size(); ++i) {
        Achievement* achievement = achivements[i];
        if (!achievement) continue;
        achievement->progress = json.GetWithin(SavedKey(i, "p"), 0, 0, std::numeric_limits<int>::max());
        // The level isn't bounded here; Rung() gives null for one that the ladder doesn't have.
        achievement->level = json.Get(SavedKey(i, "l"), 0);
        achievement->RewardDone = json.Get(SavedKey(i, "r"), false);
    }
    prevCheckedLevel = -2;  // what was told of another profile
    // Before the achievements listen, this is left to BeginNotifying.
    if (achievementsLoaded) Notification();
}
