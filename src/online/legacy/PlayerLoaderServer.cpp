#include "online/legacy/PlayerLoaderServer.h"

#include "engine/object/Fields.h"
#include "engine/system/Preferences.h"
#include "online/legacy/ProfilePreview.h"
#include "online/legacy/ProfileUploader.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/network/ServerConfig.h"
#include "state/player/Player.h"

FIELDS(PlayerLoaderServer)

namespace {

// About the device's copy: the user id under which it was saved, and that the server has not confirmed it.
constexpr std::string_view copyOwnerKey = "data_user", copyUnsentKey = "data_unsent";

DateTime SavedAt(const ProfileDictionary& profile) {
    return DateTime::FromBinary(ParseNumber<int64_t>(ProfileText(profile, ProfileKey::LastSave)).value_or(0));
}

// His social id stands in the profile, so before a run's first load only the device knows whose that is.
std::string UserToLoad(const Player& player) {
    return player.UserId() == player.IMEI() ? Preferences::GetText(copyOwnerKey, player.IMEI()) : player.UserId();
}

// Quitting waits for no upload, so the last save of a run is usually on the device alone.
bool IsAheadOfServer(const ProfileDictionary& copy, const ProfileDictionary& served, std::string_view userId) {
    return !copy.empty() && Preferences::Has(copyUnsentKey) && Preferences::GetText(copyOwnerKey) == userId &&
           (served.empty() || SavedAt(copy) >= SavedAt(served));
}

}

Routine PlayerLoaderServer::Load(Player& player, ProfileDictionary& profile) {
    const std::string userId = UserToLoad(player);
    // The server's profile is what he has just turned down, whichever of two devices' clocks is ahead.
    const bool leavesPreview = ProfilePreview::IsRunning();
    for (;;) {
        std::optional<ProfileDictionary> served = co_await ServerDataTransfer::ProfileGet(userId, true);
        ProfileDictionary copy;
        try {
            co_await PlayerLoaderLocal::Load(player, copy);
        } catch (const std::runtime_error&) {  // as good as none: the server has the profile
        }
        if (served || !copy.empty()) {
            gaveCopy = !served || (leavesPreview && !copy.empty()) || IsAheadOfServer(copy, *served, userId);
            profile = std::move(gaveCopy ? copy : *served);
            co_return;
        }
        co_await RealSeconds(ServerConfig::REPEAT_TIMEOUT);
    }
}

void PlayerLoaderServer::BeginSave(Player& player, const ProfileDictionary& profile) {
    Preferences::SetText(copyOwnerKey, player.UserId());
    Preferences::SetInt(copyUnsentKey, 1);
    PlayerLoaderLocal::BeginSave(player, profile);
    ++saves;
    Send(profile, player.UserId());
}

Task<> PlayerLoaderServer::Send(ProfileDictionary profile, std::string userId) {
    Ref<PlayerLoaderServer> self = this;
    const int number = saves;
    const bool arrived = co_await ProfileUploader::Upload(std::move(profile), std::move(userId));
    if (arrived && self && number == saves) Preferences::Delete(copyUnsentKey);
}

void PlayerLoaderServer::Delete(Player& player) {
    std::string userId = UserToLoad(player);
    Player::DeleteFull();
    ServerDataTransfer::ProfileDrop(std::move(userId));
}
