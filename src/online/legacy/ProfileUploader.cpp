/*
 * Sends the local player's last loaded profile to the older server after the first load and at a
 * new session, unless a preview runs or uploads are held back. Two preferences carry the state
 * over restarts: the server time of the save known for each user, and the hold. ProfileLoader sets
 * and lifts that hold as its question is answered.
 */
#include "online/legacy/ProfileUploader.h"

#include "engine/system/Json.h"
#include "engine/system/Preferences.h"
#include "online/legacy/PlayerLoaderServer.h"
#include "online/legacy/ProfileLoader.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/legacy/ServerProfilesConfig.h"
#include "state/player/Player.h"

namespace ProfileUploader {

// The time of the known save, for each user.
static constexpr std::string_view knownSavesKey = "cloud_saves";
static constexpr std::string_view heldBackKey = "cloud_first";

// An id equal to IMEI() is no login, so UploadProfile passes such a player over.
static bool IsLoggedIn(const Player& player) { return !player.UserId().empty() && player.UserId() != player.IMEI(); }

// A loader that keeps the farm on the server has asked there itself.
static bool IsNewOnlyHere(Player& player) {
    return player.IsNewProfile() && !dynamic_cast<PlayerLoaderServer*>(player.Loader());
}

static void OnLoadFinished(Player& player, bool isFirstLoad) {
    if (!isFirstLoad || !Player::IsCurrent(&player) || !player.Loaded()) return;
    // A new or restored farm may be behind the server's. Forgetting the known saves lets
    // CheckProfileTime treat even a save once seen here as news.
    if (IsNewOnlyHere(player) || player.Loader()->GaveBackup()) {
        HoldBack();
        Preferences::Delete(knownSavesKey);
    }
    if (!IsHeldBack()) UploadProfile();
    else if (auto* cloud = ProfileLoader::Instance(); cloud && IsLoggedIn(player)) cloud->AskAtStart();
}

static void OnNewSession(Player& player) { TryUploadProfile(player); }

void Init() {
    if (!ServerProfilesConfig::IsProfileUploadEnabled()) return;
    Player::OnLoadFinished.AddOnce<&OnLoadFinished>();
    Player::OnNewSession.AddOnce<&OnNewSession>();
}

void TryUploadProfile(Player& player, bool isFirstLoad) {
    if (isFirstLoad && Player::IsCurrent(&player) && player.Loaded()) UploadProfile();
}

void UploadProfile() {
    const Player* player = Player::Current();
    if (player && !player->IsUnsavedProfile() && IsLoggedIn(*player))
        Upload(Player::GetLastLoadedProfile(), player->UserId());
}

static Task<> NoteNewestSave(std::string userId) {
    if (auto cloud = co_await ProfileLoader::AskCloud(userId)) SetKnown(userId, cloud->ServerTime);
}

Task<bool> Upload(ProfileDictionary profile, std::string userId) {
    // The server keeps one save, and in a preview it may be the one that he is about to look at.
    if (ProfilePreview::IsRunning() || IsHeldBack()) co_return false;
    const bool arrived =
        co_await ServerDataTransfer::ProfileSend(std::move(profile), userId, ServerDataTransfer::ArgsFor(userId));
    // Asks for the server's own time of the new save, so that it isn't offered back as news. It is
    // not awaited, so the caller needn't wait for a second request.
    if (arrived) NoteNewestSave(userId);
    co_return arrived;
}

bool IsKnown(std::string_view userId, int saveTime) {
    // Compares for equality, not order: with 500 known, both 499 and 501 are unknown.
    return JsonObject::FromJson(Preferences::GetText(knownSavesKey))[userId].As<int>() == saveTime;
}

void SetKnown(std::string_view userId, int saveTime) {
    JsonObject saves = JsonObject::FromJson(Preferences::GetText(knownSavesKey));
    if (!saves) saves = JsonObject();
    saves.Set(userId, saveTime);
    Preferences::SetText(knownSavesKey, saves.ToJson());
}

bool IsHeldBack() { return Preferences::Has(heldBackKey); }

DateTime LastSave() {
    const Player* player = Player::Current();
    if (!player || player->IsNewProfile()) return {};
    if (!IsHeldBack()) return player->LastSave();
    // Play goes on during a hold, so the time given to HoldBack counts. Held at 10:00 and saved at
    // 10:30, a server save of 10:15 is still later.
    return DateTime::FromBinary(ParseNumber<int64_t>(Preferences::GetText(heldBackKey)).value_or(0));
}

// The key's presence is the hold; its value only serves LastSave.
void HoldBack(DateTime lastSave) { Preferences::SetText(heldBackKey, ToText(lastSave.ToBinary())); }
void Release() { Preferences::Delete(heldBackKey); }

}
