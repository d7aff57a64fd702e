/*
 * Ties the uploads to what happens to the local player. OnStart subscribes to the player's events,
 * the handlers lead to Save, and Save holds back what comes too early before it calls
 * Remote::Save. The time and id of the last upload are part of the profile, so each Deserialize
 * replaces them, even while an upload is being awaited.
 */
#include "online/remote/RemoteData.h"

#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "online/legacy/ProfilePreview.h"
#include "online/remote/Remote.h"

FIELDS(RemoteData)

int RemoteData::GamingId() { return Remote::VostekGamingId(); }
int RemoteData::ProfileId() { return Remote::VostekProfileId(); }

void RemoteData::OnStart() {
    if (!Player::IsCurrent(GetPlayer())) return;
    Player::OnAfterLoaded.AddOnce<&RemoteData::OnAfterLoaded>(this);
    Player::OnLevelUp.AddOnce<&RemoteData::SaveIfOwn>(this);
}

void RemoteData::OnApplicationPause(bool paused) {
    // The upload starts on the return from a pause, not at its beginning.
    if (!paused && Player::IsCurrent(GetPlayer()) && GetPlayer()->Loaded()) Save(false);
}

// The events are shared by all players, so those of another player are dropped here.
void RemoteData::SaveIfOwn(Player& player) {
    if (&player == GetPlayer()) Save(false);
}

Task<int> RemoteData::Save(bool force) {
    if (ProfilePreview::IsRunning()) co_return Skipped;
    lastSaveTime = Clocks::Bounded(lastSaveTime, 0);
    // After an upload at 1000, a call at 1200 is skipped, as 900 < 1000, and one at 1300 goes
    // through.
    if (!force && Clocks::Time() - SaveTimeOut < lastSaveTime) co_return Skipped;
    // The component may be gone, or hold another profile, when the answer comes. The reference
    // shows the first and the count of loads the second; in both cases the result is not noted.
    Ref<RemoteData> self = this;
    int loadsBefore = loads;
    int id = co_await Remote::Save();
    // A failed upload leaves the old time, so it doesn't delay the next attempt.
    if (id > 0 && self && loads == loadsBefore) {
        lastSaveId = id;
        lastSaveTime = Clocks::Time();
    }
    co_return id;
}

void RemoteData::SocialLoggedIn(std::string netName, std::string socialId, std::string socialGameId) {
    Remote::SetSocialID(std::move(netName), std::move(socialId), GamingId(), std::move(socialGameId));
}

Task<> RemoteData::GetIDs(JsonObject ids, Callback<JsonArray> action) { return Remote::GetIDs(ids, std::move(action)); }

Task<> RemoteData::SetGames(JsonArray data) { co_await Remote::SetGames(ProfileId(), data); }

// The ids are only for whoever reads the profile: they live in the device's preferences.
JsonObject RemoteData::Serialize() {
    return {{"profile", ProfileId()}, {"gaming", GamingId()}, {"sid", lastSaveId}, {"saved", lastSaveTime}};
}

// A profile without the section was never uploaded, whatever was true of the one loaded before it.
void RemoteData::Deserialize(const JsonObject& json) {
    ++loads;
    lastSaveId = json.Get("sid", 0);
    lastSaveTime = json.Get("saved", int64_t(0));
}
