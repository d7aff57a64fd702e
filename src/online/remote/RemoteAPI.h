#pragma once

#include "engine/system/Json.h"
#include "engine/web/WebRequest.h"

// The number is sent, and the name is signed.
enum class ModeName : uint8_t {
    None,
    AskDeviceId,
    AskGamingId,
    AskGamerId,
    SaveProfile,
    LoadProfile,
    DeleteProfile,
    SaveList,
    GetIDs,
    SetID,
    Init,
    SetGames,
    CompleteProfileList,
    CopyProfile,
    CreateNewProfile,
    TransferProfile,
    ActiveGamingId
};
ENUM(ModeName, None, AskDeviceId, AskGamingId, AskGamerId, SaveProfile, LoadProfile, DeleteProfile, SaveList, GetIDs,
     SetID, Init, SetGames, CompleteProfileList, CopyProfile, CreateNewProfile, TransferProfile, ActiveGamingId)

// The profile service's requests. Each is sent once, and nothing here looks at its answer: see RemoteTask.
namespace RemoteAPI {

// Among the Secrets: the two pieces of the signing key, and the salt of the stored ids' check value.
inline constexpr std::string_view NameFullSecret = "profilesName", SoleSecret = "profilesSalt",
                                  CheckSaltSecret = "profilesCheckSalt";

// Whether the service has an address and its secrets.
bool IsOn();
// With a fresh random query, against caches. Empty while the service is off.
std::string ProfileServer();
// With None, the bare text is signed, as in answers.
std::string Sign(std::string_view value, ModeName mode);
WebForm MakeRequest(ModeName mode, const JsonObject& params);

WebRequest DeviceId();
WebRequest Init(std::string_view bundle, std::string_view platform);
WebRequest GetLastGamingId(int profileId, std::string_view netName, std::string_view socialId);
WebRequest GamingId(int deviceId, std::string_view bundle, std::string_view platform, int profileId);
WebRequest GetIDs(const JsonObject& ids);
WebRequest SetId(const JsonObject& data);
WebRequest SetGames(int profileId, const JsonArray& data);
WebRequest DeleteProfile(int profileId);
WebRequest Save(std::string archive, const JsonObject& params);
WebRequest StoreOldProfile(const JsonObject& params);
WebRequest SaveList(int profileId);
WebRequest ProfilesList(int profileId, int gameId);
WebRequest CreateNewProfile(int profileId, int gamingId);
WebRequest CopyToNewProfile(int profileId, int gamingId);
WebRequest Load(int profileId, int gamingId, int saveId);

}
