/*
 * Sends the requests that RemoteAPI builds, judges their answers and repeats those that were
 * refused. Ask does this for the calls that are answered in JSON, and IdOf and WasSet reduce its
 * result to a number or a yes. Load has a loop of its own, because it is answered with an archive
 * instead of a signed envelope. Packing and unpacking take the password from the gaming's id, so a
 * profile must be loaded with the same gaming id under which it was saved.
 */
#include "online/remote/RemoteTask.h"

#include "core/platform/BundleManager.h"
#include "core/platform/CurrentBundle.h"
#include "engine/system/Log.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteAPI.h"
#include "state/profile/PlayerProfile.h"
#include "state/profile/ZipFile.h"

namespace RemoteTask {

namespace {

// The pause is in milliseconds and follows the last refusal too, so two refusals take at least two
// seconds.
constexpr int attempts = 2, repeatTimeOut = 1000;
// The service refuses with these two.
constexpr int nonAuthoritative = 203, partialContent = 206;
// A body that doesn't open is taken for an error page below this size, and for a damaged archive from it on.
constexpr size_t longBody = 3500;

// It takes a function and not a request, since every attempt needs a new one, with its own random
// query. Whether the service is on is asked before each attempt. The null object at the end makes
// the callers' Get fall back to its default.
Task<JsonObject> Ask(std::function<WebRequest()> send) {
    for (int attempt = 0; attempt < attempts && RemoteAPI::IsOn(); ++attempt) {
        if (JsonObject result = ProcessAnswer(co_await send())) co_return result;
        co_await Milliseconds(repeatTimeOut);
    }
    co_return nullptr;
}

Task<int> IdOf(Task<JsonObject> call) { co_return (co_await call).Get("id", 0); }
// Only the text "1" means that the service has stored something.
Task<bool> WasSet(Task<JsonObject> call) { co_return (co_await call).Get("set", "") == "1"; }

// The bundle that BundleManager holds goes first, and the identifier of the running application
// serves when there is none. PlatformName chooses the same way, so that the two match.
std::string BundleName() {
    const Bundle* bundle = BundleManager::CurrentBundle();
    return bundle ? bundle->BundleName : CurrentBundle::Identifier();
}

std::string PlatformName() {
    const Bundle* bundle = BundleManager::CurrentBundle();
    return ToText(bundle ? bundle->Platform : CurrentBundle::Platform());
}

// The parameters come from outside, and a clash with the ids added here would otherwise go
// unnoticed.
void AddNew(JsonObject& params, std::string_view key, int value) {
    if (params.Has(key)) throw std::invalid_argument(Format("A save's parameters already hold \"{0}\"", key));
    params.Set(key, value);
}

std::string PasswordOf(int gamingId) { return PlayerProfile::GetPassword(ToText(gamingId)); }

// An empty archive is no profile: whoever loaded it would start a new game.
std::optional<ProfileDictionary> Unpack(std::string_view bytes, int gamingId) {
    // Worked out before the try, so that only errors from reading the archive count as an archive
    // that doesn't open.
    std::string password = PasswordOf(gamingId);
    try {
        if (ProfileDictionary profile = ZipFile::Read(bytes, password); !profile.empty()) return profile;
    } catch (const std::runtime_error&) {
    }
    return std::nullopt;
}

}

// The result is JSON kept as text inside the envelope's JSON. That way the signature is compared
// over the very text that came, and the text is parsed only when the signature matches.
JsonObject ProcessAnswer(const WebRequest& request) {
    if (request.Failed() || request.Status() == partialContent || request.Status() == nonAuthoritative) return nullptr;
    JsonObject envelope = JsonObject::FromJson(request.Text());
    std::string result = envelope.Get("result", "");
    if (RemoteAPI::Sign(result, ModeName::None) != envelope.Get("code", "")) return nullptr;
    return JsonObject::FromJson(result);
}

std::string PackProfile(const ProfileDictionary& profile, int gamingId) {
    return ZipFile::Save(profile, PasswordOf(gamingId));
}

Task<JsonObject> Init() {
    co_return (co_await Ask([] { return RemoteAPI::Init(BundleName(), PlatformName()); })).GetObject("codes");
}

Task<int> DeviceId() { return IdOf(Ask(RemoteAPI::DeviceId)); }

Task<int> GetLastGamingId(int profileId, std::string netName, std::string socialId) {
    return IdOf(Ask([=] { return RemoteAPI::GetLastGamingId(profileId, netName, socialId); }));
}

Task<int> GamingId(int deviceId, int profileId) {
    JsonObject result =
        co_await Ask([=] { return RemoteAPI::GamingId(deviceId, BundleName(), PlatformName(), profileId); });
    // The game's id comes in the same answer. After a failed call it is 0 here, which SetIds
    // ignores, and one that is already stored is never replaced.
    if (Remote::VostekGameId() < 1) Remote::SetVostekGameId(result.Get("gid", 0));
    co_return result.Get("id", 0);
}

Task<JsonArray> GetIDs(JsonObject ids) {
    Task<JsonObject> call = Ask([=] { return RemoteAPI::GetIDs(ids); });
    co_return (co_await call).GetArray("ids");
}

Task<bool> SetId(JsonObject data) {
    return WasSet(Ask([=] { return RemoteAPI::SetId(data); }));
}

Task<bool> SetGames(int profileId, JsonArray data) {
    return WasSet(Ask([=] { return RemoteAPI::SetGames(profileId, data); }));
}

Task<int> Save(int profileId, int gamingId, ProfileDictionary profile, JsonObject params) {
    // Asked here as well as in Ask, to spare the packing while the service is off.
    if (!RemoteAPI::IsOn()) co_return 0;
    std::string packed = PackProfile(profile, gamingId);
    AddNew(params, "aid", gamingId);
    AddNew(params, "pid", profileId);
    // The function keeps the archive and hands out a copy for each attempt. RemoteAPI::Save uses
    // up what it is given, so moving it in would leave the second attempt without a file.
    Task<JsonObject> call = Ask([packed = std::move(packed), params] { return RemoteAPI::Save(packed, params); });
    co_return co_await IdOf(call);
}

Task<JsonObject> SaveList(int profileId) {
    if (!RemoteAPI::IsOn()) co_return nullptr;
    co_return ProcessAnswer(co_await RemoteAPI::SaveList(profileId));
}

Task<JsonObject> ProfilesList(int profileId, int gameId) {
    return Ask([=] { return RemoteAPI::ProfilesList(profileId, gameId); });
}

Task<JsonObject> CreateNewProfile(int profileId, int gamingId) {
    return Ask([=] { return RemoteAPI::CreateNewProfile(profileId, gamingId); });
}

Task<JsonObject> CopyToNewProfile(int profileId, int gamingId) {
    return Ask([=] { return RemoteAPI::CopyToNewProfile(profileId, gamingId); });
}

Task<std::optional<ProfileDictionary>> Load(int profileId, int gamingId, int saveId) {
    for (int attempt = 0; attempt < attempts && RemoteAPI::IsOn(); ++attempt) {
        WebRequest answer = co_await RemoteAPI::Load(profileId, gamingId, saveId);
        // Sorted out before the body is looked at, so that part of an archive is never unpacked;
        // the attempt is repeated after the pause.
        if (answer.Status() == partialContent) {
            Log::Error(Format("<color=Yellow>Remote</color> profile loading error: Partial Content. "
                              "Required profileId={0}, gamingId={1}",
                              profileId, gamingId));
        } else if (!answer.Failed()) {
            if (auto profile = Unpack(answer.Bytes(), gamingId)) co_return std::move(profile);
            // A body of 900 bytes that doesn't open leads to the pause and another attempt. One of
            // 20000 is logged and ends the call at once.
            if (answer.Bytes().size() >= longBody) {
                Log::Error("Remote: Error while unzipping " + answer.Address());
                break;
            }
        }
        co_await Milliseconds(repeatTimeOut);
    }
    co_return std::nullopt;
}

Task<bool> DeleteProfile(int profileId) {
    // Whatever result Ask brings back counts as done; its content isn't read.
    co_return bool(co_await Ask([=] { return RemoteAPI::DeleteProfile(profileId); }));
}

// Only the two ids are sent, not the profile itself.
Task<JsonObject> StoreOldProfile(int profileId, int gamingId) {
    return Ask(
        [params = JsonObject{{"aid", gamingId}, {"pid", profileId}}] { return RemoteAPI::StoreOldProfile(params); });
}

}
