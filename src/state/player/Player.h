#pragma once

#include "core/GameVersion.h"
#include "engine/scene/Component.h"
#include "engine/system/Json.h"
#include "state/player/GameDay.h"
#include "state/profile/ProfileDictionary.h"

class PlayerLoaderBase;
class PlayerStoredBase;

// One profile in the running game: the local player's, or a visited friend's. It has a child object for each class
// of saved section, and hosts routines for others. The first one to wake is the local player, and loads itself.
class Player : public Component {
    OBJECT(Player, Component)
public:
    enum class LoadPhase { NotLoaded, BeforeLoad, BeforeDeserialize, Deserialize, Load, AfterLoad, Success, Failed };

    // The local player; none before it exists.
    static Player* Current() { return current; }
    // Whose farm is shown.
    static Player* Active() { return active ? active : current; }
    static bool IsCurrent(const Player* player) { return player && player == Current(); }
    // Whether that is the local player's own.
    static bool IsAtHome() { return Active() == Current(); }
    // For a visit: beside the local player, and not loaded.
    static Player& Create();

    // Each listener is guarded. The flag tells the first load of that player object; friends are loaded too.
    // Loaded() is true only from OnLoadFinished on, which alone comes when no profile could be fetched.
    static inline Event<Player&, bool> OnBeforeLoad, OnLoaded, OnAfterLoaded, OnLoadFinished;
    static inline Event<Player&> OnSaved, OnLevelUp, OnActiveChanged, OnNewSession;
    static inline Event<Player&, int> OnLevelUpAnimation;
    // With the saved version and the running one, after the sections have been read.
    static inline Event<Player&, GameVersion, GameVersion> OnVersionChanged;
    // Bring a profile of the given, older version into today's form before any section sees it.
    static inline Event<ProfileDictionary&, GameVersion> LegacyRewriters;
    // The local player's profile is a new one. What is written into it here is read as if it had been saved.
    static inline Event<Player&, ProfileDictionary&> OnNewProfile;
    // A subscriber may lower the flag, and then names itself in its answer.
    static inline Hook<std::string(bool& allowed)> CanSave;

    // Its saved section of that class, or with that interface.
    template <class T> T* GetComponent() const {
        for (const Ref<Component>& section : sections)
            if (T* found = dynamic_cast<T*>(section.Get())) return found;
        return nullptr;
    }
    std::vector<PlayerStoredBase*> Sections() const;
    // Of the sections: those that are switched off get no frames.
    void SetEnabled(bool value);

    int Level() const { return level; }
    void SetLevel(int value);
    static void OnLevelUpAnimationCall(Player& player, int level);
    // From which level on the social network is offered, and whether the local player has reached it.
    static int FBLevel();
    static bool FBAvailible();

    // The one that was set, else the social network's, else the device's.
    const std::string& UserId() const;
    void SetUserId(std::string_view value) { userID = value; }
    void SetSocialId(std::string_view value) { socialID = value; }
    const std::string& IMEI() const;
    // Under which the profile service keeps this profile.
    int GamingId() const { return gamingId; }
    int ProfileId() const { return profileId; }
    void SetGamingId(int value) { gamingId = value; }
    void SetProfileId(int value) { profileId = value; }
    int SessionNumber() const { return sessionNumber; }

    // From its loader; nothing starts for a player without one. A load that is running is given up.
    RoutineHandle Load();
    // An empty dictionary makes a new profile.
    RoutineHandle Load(ProfileDictionary loaded);
    LoadPhase LoadingPhase() const { return phase; }
    bool Loaded() const { return phase == LoadPhase::Success; }
    // What he plays now isn't the farm that is stored, and is never saved.
    bool HasFailedToLoad() const { return phase == LoadPhase::Failed; }
    // Also while the profile is only being fetched, and the phase is still that of the load before.
    bool IsLoading() const { return bool(loading); }
    // At once when the running load has already raised OnLoaded, else once when it does.
    void WhenLoaded(const Object* owner, std::function<void()> function);
    const std::string& LastLoadError() const { return lastLoadError; }
    // Until the next load.
    bool IsNewProfile() const { return isNewProfile; }
    // A new one that has never been stored: it holds no more than OnNewProfile has written.
    bool IsUnsavedProfile() const { return isUnsavedProfile; }
    bool IsVersionChanged() const { return isVersionChanged; }

    // Whether the profile was stored. Only the local player's is, and never after a failed load.
    // A forced save doesn't ask CanSave.
    bool Save(bool forced = false);
    static bool IsSavingBlocked();
    // What he gets now can be saved at once.
    bool MaySave() const { return Loaded() && !IsLoading() && !IsSavingBlocked(); }
    static std::string GetSaveBlockerList();
    static void TellOfFailedSave();
    // The local player's profile as last loaded or saved.
    static const ProfileDictionary& GetLastLoadedProfile();
    // Deletes every preference of the device. Nothing is saved until a profile has been loaded again.
    static void DeleteFull();
    // The middle of the password of this device's archives.
    static std::string Sole();
    PlayerLoaderBase* Loader() const;

    DateTime LastSave() const { return day.LoadedSave(); }
    // A new game day began between the profile's last save and its load; true until the next save at home.
    bool IsDateChanged() const { return day.IsDateChanged(); }
    bool IsDateChangedNow() const { return day.IsDateChangedNow(); }
    // That hour has struck since the last save at home, or since the save that was loaded.
    bool IsTimeReachedNow(int hour) const { return day.HasStruckSinceSave(hour); }
    bool IsTimeReachedOffline(int hour) const { return day.HasStruckSinceLoadedSave(hour); }
    static int TimeTillDateChange() { return GameDay::SecondsTillNext(); }

    void OnWake() override;
    void OnStart() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override { Save(); }

private:
    void CreateSections();
    Routine Autosave();

    Routine FetchAndLoad();
    Routine RunLoad(ProfileDictionary loaded);
    // The first half tells nobody but OnBeforeLoad, so that another profile can take the place of one with errors.
    Routine Read(ProfileDictionary loaded);
    Routine Present();
    Routine Enter(LoadPhase next);
    void SetPhase(LoadPhase next);
    void BeginLoad(ProfileDictionary loaded);
    void SortOutVersion();
    void ReadFacts();
    std::vector<JsonObject> ParseSections();
    void ReadSections(void (PlayerStoredBase::*read)(const JsonObject&), std::span<const JsonObject> parsed);
    void RaiseLoaded();
    void FinishLoad(bool first);
    void TryLoading(std::string_view what, const std::function<void()>& step);
    void AddLoadError(std::string_view what, std::string_view message);

    // Whether the loader has the profile now.
    bool BeginSave(bool forced);
    bool FinishSave();
    void WriteSections();
    void WriteFacts();

    static inline Ref<Player> current, active;

    // What a friend's player is made from; without one it has nothing but its sections.
    Ref<SceneObject> playerTemplate;

    std::vector<Ref<Component>> sections;
    Owned<PlayerLoaderBase> loader;
    ProfileDictionary profile;

    int level = 1, sessionNumber = 0, gamingId = 0, profileId = 0;
    std::string userID, socialID;
    mutable std::string imei;
    GameDay day;
    double playTimeOffset = 0;  // added to the game time, it gives the profile's total
    std::optional<double> pausedAt;

    LoadPhase phase = LoadPhase::NotLoaded;
    RoutineHandle loading;
    double phaseBegan = 0;
    std::vector<Callback<>> waitingForLoaded;
    std::string lastLoadError;
    GameVersion savedVersion;
    int saves = 0;  // begun or refused, and loads: what an autosave that ends later knows nothing of
    bool isFirstLoad = true, raisedLoaded = false, isNewProfile = false, isUnsavedProfile = false,
         isVersionChanged = false;
};
ENUM(Player::LoadPhase, NotLoaded, BeforeLoad, BeforeDeserialize, Deserialize, Load, AfterLoad, Success, Failed)
