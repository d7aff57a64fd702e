/*
 * Holds the four ids in memory and in the device's preferences, with a check value over all of
 * them. The getters read an id from the preferences until they find a positive one. The public
 * setters go through SetIds, which has PutIds change both copies and then saves the preferences;
 * PutIds alone leaves the saving to a later call.
 */
#include "online/remote/Remote.h"

#include "core/text/StringUtils.h"
#include "engine/system/Preferences.h"
#include "online/remote/RemoteAPI.h"
#include "state/profile/Secrets.h"

namespace {

constexpr std::string_view checkKey = "UDID";

struct StoredId {
    int Get() {
        // Below 1 means not known yet, so a missing id is looked up again at each call.
        if (cached < 1) cached = Preferences::GetInt(key);
        return cached;
    }
    bool Put(int id) {
        // This lets the zeros in Ids mean "leave as it is": {.game = 5} changes the game's id
        // alone.
        if (id <= 0) return false;
        cached = id;
        Preferences::SetInt(key, id);
        return true;
    }

    std::string_view key;
    int cached = 0;
};

StoredId storedDevice{Remote::DeviceIdKey}, storedGame{Remote::GameIdKey}, storedGaming{Remote::GamingIdKey},
    storedProfile{Remote::ProfileIdKey};

}

int Remote::VostekDeviceId() { return storedDevice.Get(); }
int Remote::VostekGameId() { return storedGame.Get(); }
int Remote::VostekGamingId() { return storedGaming.Get(); }
int Remote::VostekProfileId() { return storedProfile.Get(); }

void Remote::SetVostekDeviceId(int id) { SetIds({.device = id}); }
void Remote::SetVostekGameId(int id) { SetIds({.game = id}); }
void Remote::SetVostekGamingId(int id) { SetIds({.gaming = id}); }
void Remote::SetVostekProfileId(int id) { SetIds({.profile = id}); }

void Remote::SetIds(const Ids& ids) {
    PutIds(ids);
    Preferences::Save();
}

// The check value comes last, and once: where only some of the ids have reached the disk, it is wrong.
void Remote::PutIds(const Ids& ids) {
    // Each Put must run before CheckIt, which reads the new ids through the getters. Storing an id
    // that is already there counts as a change too.
    const bool changes[] = {storedDevice.Put(ids.device), storedGame.Put(ids.game), storedGaming.Put(ids.gaming),
                            storedProfile.Put(ids.profile)};
    if (std::ranges::count(changes, true)) Preferences::SetText(checkKey, CheckIt());
}

// The preferences stay as they are, and the next getter reads them afresh.
void Remote::ForgetIds() {
    for (StoredId* id : {&storedDevice, &storedGame, &storedGaming, &storedProfile}) id->cached = 0;
}

std::string Remote::CheckIt() {
    // The ids are joined without a separator, a missing one as 0: 7, 2, 31 and 0 give "72310".
    return StringUtils::Md5Sum(
        Format("{0}{1}{2}{3}", VostekDeviceId(), VostekGameId(), VostekGamingId(), VostekProfileId()),
        Secrets::Get(RemoteAPI::CheckSaltSecret));
}

std::string Remote::StoredCheck() { return Preferences::GetText(checkKey); }

void Remote::SetStoredCheck(std::string_view check) {
    Preferences::SetText(checkKey, check);
    Preferences::Save();
}

void Remote::DeleteRemote() {
    Preferences::Delete(checkKey);
    Preferences::Save();
}

void Remote::DeleteAll() {
    // The ids in memory survive this; it takes ForgetIds as well to make the getters see that they
    // are gone.
    Preferences::DeleteAll();
    Preferences::Save();
}
