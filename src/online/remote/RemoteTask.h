#pragma once

#include "engine/object/Task.h"
#include "engine/system/Json.h"
#include "state/profile/ProfileDictionary.h"

namespace Engine {
class WebRequest;
}

// The profile service's calls. A refused attempt is followed by a pause, and repeated once; then the call ends with
// 0, false or none. While the service is off it ends so at once.
namespace RemoteTask {

// The result of a finished request whose answer is whole and rightly signed; else none.
JsonObject ProcessAnswer(const WebRequest& request);
// The archive's password holds the gaming's id.
std::string PackProfile(const ProfileDictionary& profile, int gamingId);

// The four ids of this device: "device", "game", "gaming" and "profile".
Task<JsonObject> Init();
Task<int> DeviceId();
Task<int> GetLastGamingId(int profileId, std::string netName, std::string socialId);
// It also stores the game's id, when none is stored.
Task<int> GamingId(int deviceId, int profileId);
Task<JsonArray> GetIDs(JsonObject ids);
Task<bool> SetId(JsonObject data);
Task<bool> SetGames(int profileId, JsonArray data);
// The new save's id. It adds "aid" and "pid" to the parameters, and fails when they hold one already.
Task<int> Save(int profileId, int gamingId, ProfileDictionary profile, JsonObject params);
// One attempt, and no pause.
Task<JsonObject> SaveList(int profileId);
Task<JsonObject> ProfilesList(int profileId, int gameId);
Task<JsonObject> CreateNewProfile(int profileId, int gamingId);
Task<JsonObject> CopyToNewProfile(int profileId, int gamingId);
Task<std::optional<ProfileDictionary>> Load(int profileId, int gamingId, int saveId);
Task<bool> DeleteProfile(int profileId);
Task<JsonObject> StoreOldProfile(int profileId, int gamingId);

}
