#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Event.h"
#include "engine/object/Task.h"
#include "online/remote/Profile.h"
#include "state/profile/ProfileDictionary.h"

// The player's identity, profiles and saves on the profile service. When that refuses, can't be reached or is off,
// an operation ends with 0, false or none, and changes no id.
class Remote {
public:
    // The ids of this installation (RemoteIds.cpp)

    static constexpr std::string_view DeviceIdKey = "vostek_device_id", GameIdKey = "vostek_game_id",
                                      GamingIdKey = "vostek_gaming_id", ProfileIdKey = "vostek_profile_id";

    // 0 until there is one. Once read from the preferences it is kept in memory, and outlasts their deletion.
    static int VostekDeviceId();
    static int VostekGameId();
    static int VostekGamingId();
    static int VostekProfileId();
    struct Ids {
        int device = 0, game = 0, gaming = 0, profile = 0;
    };
    // Those of 0 and less are ignored. A pair that belongs together is set together: with one half on the disk, the
    // service would refuse each upload.
    static void SetIds(const Ids& ids);
    static void SetVostekDeviceId(int id);
    static void SetVostekGameId(int id);
    static void SetVostekGamingId(int id);
    static void SetVostekProfileId(int id);

    // The check value of the ids as they are, and as they were last stored.
    static std::string CheckIt();
    static std::string StoredCheck();
    static void SetStoredCheck(std::string_view check);
    // The check value, so that the ids are asked for again; and all preferences.
    static void DeleteRemote();
    static void DeleteAll();

    // At start-up: the ids are read afresh and checked.
    static void UpdateIDsOnLoad();
    // Whether the ids are usable, after asking the service for them if their check value is wrong, and for a new
    // profile if one is due.
    static Task<bool> CheckIds();
    static Task<> Init();

    // The social network

    static Task<> GetIDs(JsonObject ids, Callback<JsonArray> action);
    static Task<bool> SetGames(int profileId, JsonArray data);
    static Task<bool> SetSocialID(std::string netName, std::string socialId, int gamingId, std::string socialGameId);

    // Saves and profiles

    // What a list of saves shows of each, in the order in which it is sent. The earliest subscriber wins a key;
    // "aid" and "pid" are taken.
    using SaveFacts = std::vector<std::pair<std::string, std::string>>;
    static inline Hook<SaveFacts()> OnSaveProfile;

    // Profiles from elsewhere may now be listed beside his own: those of the account, or one of the older server.
    static inline Event<> OnProfilesJoined;

    // Uploads the local player's profile as last loaded or saved, and gives the new save's id.
    static Task<int> Save(int profileId, int gamingId);
    // Under this installation's ids, as they are after their check.
    static Task<int> Save();
    // Of any profile. Without a gaming id, the gaming that was last active; save 0 is the newest.
    static Task<std::optional<ProfileDictionary>> Load(int profileId, int gamingId, std::string netName,
                                                       std::string socialId, int saveId);
    static Task<int> GetLastGamingId(int profileId);
    static Task<std::optional<std::vector<Profile>>> GetProfiles(int profileId, int gameId, bool hideEmpty);

    // A new game in a new profile. The device's preferences are deleted, and the present game with them.
    static Task<bool> CreateNewProfile();
    // The same at once, also without the service: the new profile is due as soon as that answers.
    static void BeginNewGame();
    // The present game goes on in a new profile.
    static Task<bool> CopyToNewProfile();
    // Replaces the present game by that save, or by the profile's last. It ends with the load; when that fails, the
    // present game and its ids come back. `mayLeave` is asked when the save has come, and before anything changes.
    static Task<bool> SwitchToProfile(Profile profile, std::optional<::Save> save = {},
                                      std::function<Task<bool>()> mayLeave = {});
    // Nobody learns how it ends.
    static void DeleteProfile(const Profile* profile);
    // Places a profile of the older server beside the player's others, unless one is there already. None when it
    // hasn't got there.
    static Task<std::optional<Gaming>> StoreOldProfile(ProfileDictionary profile);

private:
    // They are written down together with the farm that is stored next.
    static void PutIds(const Ids& ids);
    static void ForgetIds();
    static Task<bool> SwitchToFarm(ProfileDictionary farm, int profileId, int gamingId);
};
