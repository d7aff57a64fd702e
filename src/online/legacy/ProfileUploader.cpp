#include "online/legacy/ProfileUploader.h"

#include "online/legacy/ProfilePreview.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/legacy/ServerProfilesConfig.h"
#include "state/player/Player.h"

namespace ProfileUploader {

static void OnNewSession(Player& player) { TryUploadProfile(player); }

void Init() {
    if (!ServerProfilesConfig::IsProfileUploadEnabled()) return;
    Player::OnLoadFinished.AddOnce<&TryUploadProfile>();
    Player::OnNewSession.AddOnce<&OnNewSession>();
}

void TryUploadProfile(Player& player, bool isFirstLoad) {
    if (isFirstLoad && Player::IsCurrent(&player) && player.Loaded()) UploadProfile();
}

void UploadProfile() {
    const Player* player = Player::Current();
    // A new farm has no profile before its first save.
    if (!player || Player::GetLastLoadedProfile().empty() || ProfilePreview::IsRunning()) return;
    const std::string& userId = player->UserId();
    if (userId.empty() || userId == player->IMEI()) return;
    ServerDataTransfer::ProfileSend(Player::GetLastLoadedProfile(), userId, ServerDataTransfer::ArgsFor(userId));
}

}
