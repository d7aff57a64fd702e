#include "online/legacy/PlayerNetworkUtilities.h"

#include "engine/system/Log.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/remote/Remote.h"
#include "state/player/Player.h"

namespace PlayerNetworkUtilities {

static Routine DownloadAndLoad(Ref<Player> player, std::string userId, bool loadDefaultOnError, Callback<bool> finished,
                               Callback<bool&> beforeLoad) {
    // An id that he has anyway is not pinned: it would hide his next login to another account.
    if (player->UserId() != userId) player->SetUserId(userId);
    std::optional<ProfileDictionary> profile;
    try {
        // The local player's ids tell where the farm that he plays is kept, and he is about to see another.
        if (!Player::IsCurrent(player) && (player->GamingId() > 0 || player->ProfileId() > 0))
            profile = co_await Remote::Load(player->ProfileId(), player->GamingId(), "", "", 0);
        if (!profile) profile = co_await ServerDataTransfer::ProfileGet(userId, true);
    } catch (...) {
        Log::Error("The profile was not downloaded: " + FailureText());  // the caller still has to learn of the end
    }

    bool loads = loadDefaultOnError || (profile && !profile->empty());
    if (loads) beforeLoad(loads);
    if (loads) co_await player->Load(std::move(profile).value_or(ProfileDictionary()));
    finished(loads && player->Loaded());
}

RoutineHandle LoadWebProfile(Player& player, std::string userId, bool loadDefaultOnError, Callback<bool> finished,
                             Callback<bool&> beforeLoad) {
    return player.StartRoutine(
        DownloadAndLoad(&player, std::move(userId), loadDefaultOnError, std::move(finished), std::move(beforeLoad)));
}

}
