/*
 * Asks the older server what it knows of the player's save, and offers a preview when that save is
 * news to this device or has a higher level. CheckUploadedProfile fetches the facts,
 * CheckProfileTime weighs them and DoLoad brings the profile through the ProfilePreview steps.
 * ProfileUploader's hold is the state they share: it is set before the question and lifted when he
 * cancels, turns the farm down or keeps it.
 */
#include "online/legacy/ProfileLoader.h"

#include "core/time/Clocks.h"
#include "economy/experience/PlayerExperience.h"
#include "engine/object/Fields.h"
#include "online/legacy/PlayerNetworkUtilities.h"
#include "online/legacy/ProfileUploader.h"
#include "online/legacy/ServerDataTransfer.h"
#include "state/player/Player.h"

FIELDS(ProfileLoader, LoadMessage, LoadConfirm, LoadRefuse, LoadFailedMessage, LoadFailedOK, levelOnServer)
METHODS(ProfileLoader, ReturnProfileInfo)

namespace {

// "now:saved:level". The two clocks need not agree, so only the save's age counts.
std::optional<ProfileLoader::CloudInfo> ParseCloudInfo(std::string_view answer) {
    std::vector<std::string_view> parts = Split(answer, ':');
    if (parts.size() < 3) return std::nullopt;
    auto now = ParseNumber<int>(parts[0]), saved = ParseNumber<int>(parts[1]), level = ParseNumber<int>(parts[2]);
    if (!now || !saved || !level) return std::nullopt;
    // "100:40:7" is a level 7 save made 60 seconds before the device's present time. Subtracting
    // as double keeps two extreme numbers from overflowing.
    return ProfileLoader::CloudInfo{*level, Clocks::DateTimeNow().AddSeconds(double(*saved) - *now), *saved};
}

Routine TellOfCloud(std::string userId, Callback<std::optional<ProfileLoader::CloudInfo>> completion) {
    const std::optional<std::string> answer =
        co_await ServerDataTransfer::Ask(ServerModeName::CLOUD, std::move(userId));
    const auto info = ParseCloudInfo(answer.value_or(""));
    // An answer that doesn't parse counts as no save there, so uploads may go on. With a parsed
    // one the hold is left to the completion.
    if (!answer) ProfileUploader::HoldBack();  // nobody knows what the next upload would replace
    else if (!info) ProfileUploader::Release();
    completion(info);
}

}

Task<std::optional<ProfileLoader::CloudInfo>> ProfileLoader::AskCloud(std::string userId) {
    co_return ParseCloudInfo(
        (co_await ServerDataTransfer::Ask(ServerModeName::CLOUD, std::move(userId))).value_or(""));
}

void ProfileLoader::ReturnProfileInfo(bool success) {
    queuesDialogs = false;
    if (success) CheckUploadedProfile({this, [this](std::optional<CloudInfo> info) { CheckProfileTime(info); }});
}

void ProfileLoader::AskAtStart() {
    // This call clears queuesDialogs, so the flag has to be set after it.
    ReturnProfileInfo(true);
    queuesDialogs = true;  // after the one that tells of the backup
}

RoutineHandle ProfileLoader::CheckUploadedProfile(Callback<std::optional<CloudInfo>> completion) {
    if (!Player::Current()) return {};
    return StartRoutine(TellOfCloud(Player::Current()->UserId(), std::move(completion)));
}

void ProfileLoader::CheckProfileTime(std::optional<CloudInfo> info) {
    const Player* player = Player::Current();
    if (!info || !player) return;
    // The farm that he plays has gone on from a known save, of which the last load may know nothing.
    const bool isNews = !ProfileUploader::IsKnown(player->UserId(), info->ServerTime) &&
                        info->SaveTime > ProfileUploader::LastSave();
    // A higher level is offered even when the save is known: at level 12, a known save of level 13
    // still asks, one of level 12 does not.
    if (!isNews && info->Level <= player->Level()) return ProfileUploader::Release();
    // Set before the dialog opens, so that a question that gets no answer leaves uploads blocked.
    ProfileUploader::HoldBack();
    levelOnServer = info->Level;
    timeOnServer = info->ServerTime;
    Callback<int> answer(this, [this](int button) {
        if (button == 0) DoLoad();
        else if (button == 1) ProfileUploader::Release();
    });
    Ask(answer, LoadMessage.Get(info->Level, Language::ShortDateTime(info->SaveTime)),
        {LoadConfirm, {LoadRefuse, DialogButton::Red}});
}

void ProfileLoader::DoLoad() {
    if (!Player::Current()) return;
    Player& player = *Player::Current();
    // Id and time are copied, as a later check may overwrite timeOnServer during the preview. A
    // kept save becomes known, so it isn't news again.
    Callback<bool> finished([userId = player.UserId(), time = timeOnServer](bool replaced) {
        if (!replaced) return;
        ProfileUploader::SetKnown(userId, time);
        ProfileUploader::Release();
    });
    if (!Begin(finished)) return;
    Callback<bool> after(this, [this](bool loaded) { AfterPreviewLoad(loaded); });
    Callback<bool&> before(this, [this](bool&) {
        SaveOwnFarm();  // it stayed playable during the download
        BeforePreviewLoad();
    });
    bringing = PlayerNetworkUtilities::LoadWebProfile(player, player.UserId(), false, after, before);
}

std::string ProfileLoader::DisabeSaves(bool& allowed) {
    allowed = false;
    return "ProfileLoadedPreview";
}

void ProfileLoader::OnPlayerLoaded(Player& player, bool) {
    // A profile that arrives at level 1 gets the level that the server announced, up to the
    // maximum. This is subscribed only around a preview, so ordinary loads keep their level.
    if (Player::IsCurrent(&player) && player.Level() == 1 && levelOnServer > 1)
        player.SetLevel(std::min(levelOnServer, PlayerExperience::Maxlevel()));
}

void ProfileLoader::OnTurnedDown() { ProfileUploader::Release(); }

void ProfileLoader::ShowFailure() {
    Messages::ShowDialogQueued(DialogTitle, nullptr, LoadFailedMessage, {LoadFailedOK});
}
