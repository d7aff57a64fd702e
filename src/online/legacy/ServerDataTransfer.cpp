/*
 * Turns MessageArgs into a signed form, posts it to the address that ServerProfilesConfig gives at
 * that moment, and reads the answer. The user id also yields the archive's password, so a profile
 * opens only with the id it was packed for. A download goes through ProfileIn, which tells a
 * profile from "none yet" and from a failure; the other exchanges look at the request's own
 * failure or hand the text on.
 */
#include "online/legacy/ServerDataTransfer.h"

#include "core/text/StringUtils.h"
#include "engine/scene/Application.h"
#include "engine/system/Random.h"
#include "engine/web/WebRequest.h"
#include "online/legacy/ServerProfilesConfig.h"
#include "online/network/ServerConfig.h"
#include "state/player/Player.h"
#include "state/profile/PlayerProfile.h"
#include "state/profile/Secrets.h"
#include "state/profile/ZipFile.h"

namespace ServerDataTransfer {

namespace {

// Whole answers that take an archive's place. The full text is compared, so an archive that merely
// begins with such a character is still unpacked.
constexpr std::string_view notDelivered = "+", noProfileYet = "-";

bool IsOn() { return !ServerProfilesConfig::ProfileURL().empty(); }

// The map sorts the values by StoreParamName, whatever order they were set in, and they are joined
// without names or separators. With SAVE, Level "3" and userID "7" the text is "SAVE73".
// Reordering that enum would change the signatures.
std::string Sign(ServerModeName mode, const MessageArgs& args) {
    std::string text = ToText(mode);
    for (const auto& [name, value] : std::map(args.begin(), args.end())) text += value.value_or("");
    return StringUtils::Md5Sum(text, Secrets::Get(KeyPrefixSecret) + ServerConfig::Sole());
}

WebForm FormAbout(ServerModeName mode, std::string userId) {
    MessageArgs args = ArgsFor(std::move(userId));
    return MakeRequest(mode, args);
}

std::optional<ProfileDictionary> ProfileIn(const WebRequest& answer, std::string_view userId) {
    if (answer.Failed() || answer.Text() == notDelivered) return std::nullopt;
    if (answer.Text() == noProfileYet) return ProfileDictionary();
    // Only the server's word may start a new game; an archive without entries is not that.
    ZipFile archive;
    if (!archive.Load(answer.Bytes(), PlayerProfile::GetPassword(userId)) || archive.Entries().empty())
        return std::nullopt;
    return archive.Entries();
}

}

MessageArgs ArgsFor(std::string userId) {
    MessageArgs args;
    args[StoreParamName::userID] = std::move(userId);
    return args;
}

WebForm MakeRequest(ServerModeName mode, MessageArgs& args) {
    // The level goes into the caller's args before signing, so that form and signature agree. An
    // entry without a value counts as present: it gets no default, and adds nothing to either.
    if (!args.Has(StoreParamName::Level))
        args[StoreParamName::Level] = ToText(Player::Current() ? Player::Current()->Level() : 1);
    WebForm form;
    for (const auto& [name, value] : args)
        if (value) form.AddField(ToText(name), *value);
    form.AddField("mode", ToText(mode));
    form.AddField("code", Sign(mode, args));
    return form;
}

std::string PackProfile(const ProfileDictionary& profile, std::string_view userId) {
    return ZipFile::Save(profile, PlayerProfile::GetPassword(userId));
}

// An empty dictionary is still a value, so "no profile yet" ends the loop just as a profile does.
// The address is asked for before each try, so the loop also ends, with none, once the service
// goes off.
Task<std::optional<ProfileDictionary>> ProfileGet(std::string userId, bool allowFail) {
    while (IsOn()) {
        std::string address = Format("{0}?rid={1}", ServerProfilesConfig::ProfileURL(), Random::Value());
        WebRequest answer =
            co_await WebRequest::Post(address, FormAbout(ServerModeName::FILE, userId), ServerConfig::LOADING_TIMEOUT);
        if (auto profile = ProfileIn(answer, userId); profile || allowFail) co_return std::move(profile);
    }
    co_return std::nullopt;
}

// Here the user id only chooses the archive's password; the server learns the user from args,
// which the caller must have filled for the same one.
Task<bool> ProfileSend(ProfileDictionary profile, std::string userId, MessageArgs args) {
    if (!IsOn()) co_return false;
    WebForm form = MakeRequest(ServerModeName::SAVE, args);
    form.AddFile("file", PackProfile(profile, userId));
    co_return !(co_await WebRequest::Post(ServerProfilesConfig::ProfileURL(), form)).Failed();
}

Task<> ProfileDrop(std::string userId) {
    co_await Ask(ServerModeName::DROP, std::move(userId));
    Application::Quit();
}

Task<std::string> ProfileAskURI(std::string userId) {
    // A failed request and an empty answer look alike here. A caller who must tell them apart
    // needs Ask.
    co_return (co_await Ask(ServerModeName::PROFILE, std::move(userId))).value_or("");
}

Task<std::optional<std::string>> Ask(ServerModeName mode, std::string userId) {
    if (!IsOn()) co_return std::nullopt;
    WebRequest answer = co_await WebRequest::Post(ServerProfilesConfig::ProfileURL(), FormAbout(mode, userId));
    if (answer.Failed()) co_return std::nullopt;
    co_return std::string(answer.Text());
}

}
