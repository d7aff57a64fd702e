#include "online/legacy/ProfileUploader.h"

#include "engine/system/Json.h"
#include "engine/system/Preferences.h"
#include "online/legacy/ProfileLoader.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/legacy/ServerProfilesConfig.h"
#include "state/player/Player.h"

namespace ProfileUploader {

// The time of the known save, for each user.
static constexpr std::string_view knownSavesKey = "cloud_saves";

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
    if (!player || player->IsUnsavedProfile() || ProfilePreview::IsRunning()) return;
    const std::string& userId = player->UserId();
    if (userId.empty() || userId == player->IMEI()) return;
    Upload(Player::GetLastLoadedProfile(), userId);
}

static Task<> NoteNewestSave(std::string userId) {
    if (auto cloud = co_await ProfileLoader::AskCloud(userId)) SetKnown(userId, cloud->ServerTime);
}

Task<bool> Upload(ProfileDictionary profile, std::string userId) {
    const bool arrived =
        co_await ServerDataTransfer::ProfileSend(std::move(profile), userId, ServerDataTransfer::ArgsFor(userId));
    if (arrived) NoteNewestSave(userId);
    co_return arrived;
}

bool IsKnown(std::string_view userId, int saveTime) {
    return JsonObject::FromJson(Preferences::GetText(knownSavesKey))[userId].As<int>() == saveTime;
}

void SetKnown(std::string_view userId, int saveTime) {
    JsonObject saves = JsonObject::FromJson(Preferences::GetText(knownSavesKey));
    if (!saves) saves = JsonObject();
    saves.Set(userId, saveTime);
    Preferences::SetText(knownSavesKey, saves.ToJson());
}

}
