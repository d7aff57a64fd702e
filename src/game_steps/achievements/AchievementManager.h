#pragma once

#include "game_steps/achievements/Achievement.h"
#include "state/player/PlayerStored.h"

// The player's achievements, authored in templates/sections/AchievementManager.json. Only the local player's count:
// those of a visited friend are inert.
class AchievementManager : public PlayerStored<AchievementManager> {
    OBJECT(AchievementManager, PlayerStoredBase)
public:
    static constexpr std::string_view NameShort = "ac", NameFull = "Achievements";

    // The one that counts: the first that has started.
    static AchievementManager* Instance() { return instance; }

    int appearLevel = 7;  // before it, nobody hears of achievements
    // The highest rung that can be claimed, or -1; only when that has changed.
    Event<int> OnAchievementReady;
    Event<Achievement&> OnGotReward;

    // A profile keeps each one's progress by its place in this list.
    std::vector<Owned<Achievement>>& Achivements() { return achivements; }
    // The kind of the building that stands for them.
    EntityData* AchievementBuildingType() const { return achievementBuildingId; }
    bool IsUnlocked() const { return GetPlayer()->Level() >= appearLevel; }
    // Tells which level is missing, if one is.
    void ShowUnlockMessage();

    int GetDoneAchievementLevel() const;
    // Whatever may have made a reward claimable, or no longer so, calls it.
    void Notification();

    std::string_view GetNameShort() const override { return NameShort; }
    std::string_view GetNameFull() const override { return NameFull; }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

    void OnWake() override;
    void OnStart() override;

private:
    void SetupAchievements();
    Routine BeginNotifying();
    void TellReward(Achievement& achievement) { OnGotReward(achievement); }

    static inline Ref<AchievementManager> instance;

    std::vector<Owned<Achievement>> achivements;
    Ref<EntityData> achievementBuildingId;

    bool achievementsLoaded = false;
    int prevCheckedLevel = -2;
};
