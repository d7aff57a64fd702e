#include "online/remote/Remote.h"

#include "core/text/StringUtils.h"
#include "engine/system/Preferences.h"
#include "online/remote/RemoteAPI.h"
#include "state/profile/Secrets.h"

namespace {

constexpr std::string_view checkKey = "UDID";

struct StoredId {
    int Get() {
        if (cached < 1) cached = Preferences::GetInt(key);
        return cached;
    }
    void Set(int id) {
        if (id <= 0) return;
        Put(id);
        Remote::SetStoredCheck(Remote::CheckIt());
    }
    void Put(int id) {
        cached = id;
        Preferences::SetInt(key, id);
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

void Remote::SetVostekDeviceId(int id) { storedDevice.Set(id); }
void Remote::SetVostekGameId(int id) { storedGame.Set(id); }
void Remote::SetVostekGamingId(int id) { storedGaming.Set(id); }
void Remote::SetVostekProfileId(int id) { storedProfile.Set(id); }

void Remote::PutIds(int profileId, int gamingId) {
    storedProfile.Put(profileId);
    storedGaming.Put(gamingId);
    Preferences::SetText(checkKey, CheckIt());
}

void Remote::ForgetIds() {
    for (StoredId* id : {&storedDevice, &storedGame, &storedGaming, &storedProfile}) id->cached = 0;
}

std::string Remote::CheckIt() {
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
    Preferences::DeleteAll();
    Preferences::Save();
}
