/*
 * Turns each call to the profile service into a signed form post. The parameters become JSON text,
 * MakeRequest signs that text together with the mode's name, and Send posts the form to the one
 * address that ProfileServer gives. Save alone posts by itself, as it adds a file. Nothing is kept
 * between calls, and the caller awaits the returned request and checks its answer.
 */
#include "online/remote/RemoteAPI.h"

#include "core/platform/NativeTools.h"
#include "core/text/StringUtils.h"
#include "engine/system/Device.h"
#include "engine/system/Random.h"
#include "online/network/ServerAddresses.h"
#include "online/remote/Remote.h"
#include "state/profile/Secrets.h"

namespace RemoteAPI {

namespace {

constexpr int protocolVersion = 1;

// An empty host is the one sign that the service is off, and IsOn and ProfileServer both go by it.
// The salt is on the list although no request is signed with it, since the check value of the
// stored ids needs it.
std::string Host() {
    static constexpr std::string_view secrets[] = {NameFullSecret, SoleSecret, CheckSaltSecret};
    return ServerAddresses::Of(WebService::Profiles, secrets);
}

WebRequest Send(ModeName mode, const JsonObject& params) {
    return WebRequest::Post(ProfileServer(), MakeRequest(mode, params));
}

// DeviceId and Init send these facts, as they describe the device itself and no stored id.
JsonObject ThisDevice() {
    const Device& device = Device::Current();
    return {{"model", device.Facts().model}, {"UDID", device.Id()}, {"IMEI", NativeTools::IMEI()}};
}

}

bool IsOn() { return !Host().empty(); }

// An empty host has to stay empty here: with the path added, it would look like an address.
std::string ProfileServer() {
    std::string host = Host();
    return host.empty() ? "" : Format("{0}/live/api.php?r={1}", host, Random::Value());
}

// For SaveList and the value {"pid":7}, the text is SaveList{"pid":7} and the key is the two
// secrets followed by 1. A new protocolVersion therefore changes every signature as well as the
// "ver" field.
std::string Sign(std::string_view value, ModeName mode) {
    std::string text = (mode == ModeName::None ? "" : ToText(mode)).append(value);
    return StringUtils::Md5Sum(text, Secrets::Get(NameFullSecret) + Secrets::Get(SoleSecret) + ToText(protocolVersion));
}

WebForm MakeRequest(ModeName mode, const JsonObject& params) {
    // Written out once, so that the text that is signed is exactly the text that is sent.
    std::string data = params.ToJson();
    WebForm form;
    form.AddField("mode", int(mode));
    form.AddField("data", data);
    form.AddField("code", Sign(data, mode));
    form.AddField("ver", protocolVersion);
    return form;
}

WebRequest DeviceId() { return Send(ModeName::AskDeviceId, ThisDevice()); }

WebRequest Init(std::string_view bundle, std::string_view platform) {
    JsonObject data = ThisDevice();
    data.Set("bundle", bundle);
    data.Set("platform", platform);
    return Send(ModeName::Init, data);
}

// The game's id is no argument: it is read from the stored ids whenever a request is built.
WebRequest GetLastGamingId(int profileId, std::string_view netName, std::string_view socialId) {
    return Send(ModeName::ActiveGamingId,
                {{"pid", profileId}, {"sid", socialId}, {"net", netName}, {"gid", Remote::VostekGameId()}});
}

// Here the profile goes under "profile", where the other requests call it "pid".
WebRequest GamingId(int deviceId, std::string_view bundle, std::string_view platform, int profileId) {
    return Send(ModeName::AskGamingId,
                {{"vdid", deviceId}, {"bundle", bundle}, {"platform", platform}, {"profile", profileId}});
}

WebRequest GetIDs(const JsonObject& ids) { return Send(ModeName::GetIDs, ids); }
WebRequest SetId(const JsonObject& data) { return Send(ModeName::SetID, data); }

WebRequest SetGames(int profileId, const JsonArray& data) {
    return Send(ModeName::SetGames, {{"data", data}, {"pid", profileId}});
}

WebRequest DeleteProfile(int profileId) { return Send(ModeName::DeleteProfile, {{"pid", profileId}}); }

// It can't use Send, because the archive joins the form as a file beside the signed fields.
WebRequest Save(std::string archive, const JsonObject& params) {
    WebForm form = MakeRequest(ModeName::SaveProfile, params);
    form.AddFile("file", std::move(archive));
    return WebRequest::Post(ProfileServer(), form);
}

WebRequest StoreOldProfile(const JsonObject& params) { return Send(ModeName::TransferProfile, params); }
WebRequest SaveList(int profileId) { return Send(ModeName::SaveList, {{"pid", profileId}}); }

WebRequest ProfilesList(int profileId, int gameId) {
    return Send(ModeName::CompleteProfileList, {{"gid", gameId}, {"pid", profileId}, {"all", 1}});
}

WebRequest CreateNewProfile(int profileId, int gamingId) {
    return Send(ModeName::CreateNewProfile, {{"pid", profileId}, {"aid", gamingId}});
}

WebRequest CopyToNewProfile(int profileId, int gamingId) {
    return Send(ModeName::CopyProfile, {{"pid", profileId}, {"aid", gamingId}});
}

// "id" is the save, "aid" the gaming and "pid" the profile.
WebRequest Load(int profileId, int gamingId, int saveId) {
    return Send(ModeName::LoadProfile, {{"pid", profileId}, {"aid", gamingId}, {"id", saveId}});
}

}
