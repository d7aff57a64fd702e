#include "online/remote/Remote.h"

#include "engine/object/TaskGate.h"
#include "engine/system/Preferences.h"
#include "online/legacy/ProfileUploader.h"
#include "online/remote/RemoteAPI.h"
#include "online/remote/RemoteData.h"
#include "online/remote/RemoteTask.h"
#include "state/profile/PlayerLoaderBase.h"

namespace {

constexpr std::string_view dueProfileKey = "new_profile_due";
// A dictionary with fewer holds no farm.
constexpr size_t fewestProfileKeys = 4;

Player& LocalPlayer() {
    if (!Player::Current()) throw std::logic_error("There is no local player");
    return *Player::Current();
}

// False when the answer has none: what is played next would be saved into the present profile.
bool TakeIdsOfNewProfile(const JsonObject& answer) {
    const Remote::Ids ids{.gaming = answer.Get("gaming", 0), .profile = answer.Get("profile", 0)};
    if (ids.profile < 1 || ids.gaming < 1) return false;
    Preferences::Delete(dueProfileKey);
    Remote::SetIds(ids);
    return true;
}

// Whoever has yet to be offered the older server's save is still to be, and it stays there until then.
void EraseFarm(bool isSaveThereUnseen) {
    Player::DeleteFull();
    if (isSaveThereUnseen) ProfileUploader::HoldBack({});
}

// Before anything is uploaded, or the new game would push out the saves of the farm that it followed.
Task<bool> TakeDueProfile() {
    static TaskGate taking;
    const TaskGate::Permit permit = co_await taking.Enter();
    if (!Preferences::Has(dueProfileKey)) co_return true;
    co_return TakeIdsOfNewProfile(
        co_await RemoteTask::CreateNewProfile(Remote::VostekProfileId(), Remote::VostekGamingId()));
}

// While he is shown a farm that isn't the device's.
bool AllowStoring() { return false; }

Task<int> Upload(int profileId, int gamingId) {
    // A preview may have begun while the ids were checked. A farm that didn't load must not become the newest save.
    const Player& player = LocalPlayer();
    if (player.IsUnsavedProfile() || !player.LastLoadError().empty() || !PlayerLoaderBase::CanStore.All(true))
        co_return 0;
    JsonObject facts;
    Remote::OnSaveProfile.ForEach([&](const Remote::SaveFacts& given) {
        for (const auto& [key, value] : given)
            if (!facts.Has(key)) facts.Set(key, value);
    });
    co_return co_await RemoteTask::Save(profileId, gamingId, Player::GetLastLoadedProfile(), facts);
}

}

void Remote::UpdateIDsOnLoad() {
    ForgetIds();
    CheckIds();
}

Task<bool> Remote::CheckIds() {
    if (!RemoteAPI::IsOn()) co_return false;
    if (StoredCheck() != CheckIt()) co_await Init();
    if (VostekGameId() < 1 || VostekGamingId() < 1 || VostekDeviceId() < 1) co_return false;
    co_return !Preferences::Has(dueProfileKey) || co_await TakeDueProfile();
}

Task<> Remote::Init() {
    JsonObject codes = co_await RemoteTask::Init();
    SetIds({codes.Get("device", 0), codes.Get("game", 0), codes.Get("gaming", 0), codes.Get("profile", 0)});
}

Task<> Remote::GetIDs(JsonObject ids, Callback<JsonArray> action) { action(co_await RemoteTask::GetIDs(ids)); }

Task<bool> Remote::SetGames(int profileId, JsonArray data) { return RemoteTask::SetGames(profileId, data); }

Task<bool> Remote::SetSocialID(std::string netName, std::string socialId, int gamingId, std::string socialGameId) {
    const bool isSet = co_await RemoteTask::SetId({{"sid", socialId},
                                                   {"net", netName},
                                                   {"aid", gamingId},
                                                   {"pid", VostekProfileId()},
                                                   {"sgid", socialGameId},
                                                   {"gid", VostekGameId()}});
    if (isSet) OnProfilesJoined();
    co_return isSet;
}

Task<int> Remote::Save(int profileId, int gamingId) {
    if (!co_await CheckIds()) co_return 0;
    co_return co_await Upload(profileId, gamingId);
}

Task<int> Remote::Save() {
    if (!co_await CheckIds()) co_return 0;
    co_return co_await Upload(VostekProfileId(), VostekGamingId());
}

Task<std::optional<ProfileDictionary>> Remote::Load(int profileId, int gamingId, std::string netName,
                                                    std::string socialId, int saveId) {
    if (gamingId <= 0) gamingId = co_await RemoteTask::GetLastGamingId(profileId, netName, socialId);
    co_return co_await RemoteTask::Load(profileId, gamingId, saveId);
}

Task<int> Remote::GetLastGamingId(int profileId) { return RemoteTask::GetLastGamingId(profileId, "", ""); }

Task<std::optional<std::vector<Profile>>> Remote::GetProfiles(int profileId, int gameId, bool hideEmpty) {
    if (!co_await CheckIds()) co_return std::nullopt;
    JsonObject data = (co_await RemoteTask::ProfilesList(profileId, gameId)).GetObject("data");
    if (!data) co_return std::nullopt;
    std::vector<Profile> profiles;
    for (const JsonMember& member : data) profiles.emplace_back(member.value.AsObject());
    if (hideEmpty) std::erase_if(profiles, [](const Profile& profile) { return profile.SaveCount() == 0; });
    co_return std::move(profiles);
}

Task<bool> Remote::CreateNewProfile() {
    if (!co_await CheckIds()) co_return false;
    JsonObject answer = co_await RemoteTask::CreateNewProfile(VostekProfileId(), VostekGamingId());
    Player& player = LocalPlayer();
    if (!TakeIdsOfNewProfile(answer)) co_return false;
    EraseFarm(ProfileUploader::IsHeldBack());
    player.Load();
    co_return true;
}

void Remote::BeginNewGame() {
    Player& player = LocalPlayer();
    EraseFarm(true);  // the older server may have the one that didn't load as it last did
    Preferences::SetInt(dueProfileKey, 1);
    Preferences::Save();
    player.Load();
}

Task<bool> Remote::CopyToNewProfile() {
    if (!co_await CheckIds()) co_return false;
    JsonObject answer = co_await RemoteTask::CopyToNewProfile(VostekProfileId(), VostekGamingId());
    Player& player = LocalPlayer();
    if (!TakeIdsOfNewProfile(answer)) co_return false;
    player.SetGamingId(VostekGamingId());
    player.SetProfileId(VostekProfileId());
    player.Save();
    RemoteData::Current()->Save(true);
    co_return true;
}

Task<bool> Remote::SwitchToProfile(Profile profile, std::optional<::Save> save, std::function<Task<bool>()> mayLeave) {
    const ::Save* wanted = save ? &*save : profile.LastSave();
    if (!wanted) co_return false;
    std::optional<ProfileDictionary> farm = co_await RemoteTask::Load(profile.id, wanted->myGaming, wanted->id);
    if (!farm || (mayLeave && !co_await mayLeave())) co_return false;
    co_return co_await SwitchToFarm(*farm, profile.id, wanted->myGaming);
}

// The device's stored game and its ids must never be of different profiles, or the one is uploaded into the other.
Task<bool> Remote::SwitchToFarm(ProfileDictionary farm, int profileId, int gamingId) {
    if (farm.size() < fewestProfileKeys || profileId < 1 || gamingId < 1) co_return false;
    static TaskGate switching;
    TaskGate::Permit permit = co_await switching.Enter();
    Ref<Player> player = &LocalPlayer();
    player->Save();  // to come back to

    RoutineHandle load = player->Load(farm);
    // All sections have been read by then, and the first upload is still to come. The farm is stored as it came: a save
    // of the player's own would end what only lasts until the first save after a load.
    bool isRefused = false;
    Finally lift([] { PlayerLoaderBase::CanStore.Remove<&AllowStoring>(); });
    player->WhenLoaded(player, [=, &isRefused, owner = player.Get()] {
        if (!load || !owner->LastLoadError().empty()) return;
        const Ids own{.gaming = VostekGamingId(), .profile = VostekProfileId()};
        PutIds({.gaming = gamingId, .profile = profileId});
        bool isStored = false;
        Guarded(owner, [&] { isStored = owner->Loader()->Replace(*owner, farm); });
        if (isStored) return;
        isRefused = true;
        PlayerLoaderBase::CanStore.AddOnce<&AllowStoring>();
        SetIds(own);
    });
    co_await When([load] { return !load; });
    if (player && (isRefused || player->HasFailedToLoad())) player->Load();
    if (!isRefused) co_return player && player->Loaded();
    co_await When([player] { return !player || !player->IsLoading(); });
    Player::TellOfFailedSave();
    co_return false;
}

void Remote::DeleteProfile(const Profile* profile) {
    if (profile) RemoteTask::DeleteProfile(profile->id);
}

Task<std::optional<Gaming>> Remote::StoreOldProfile(ProfileDictionary profile) {
    if (!co_await CheckIds()) co_return std::nullopt;
    JsonObject answer = co_await RemoteTask::StoreOldProfile(VostekProfileId(), VostekGamingId());
    if (!answer) co_return std::nullopt;
    Gaming gaming;
    gaming.justCreated = answer.Get("save", 0) == 0;
    gaming.profileId = answer.Get("profile", 0);
    gaming.id = answer.Get("gaming", 0);
    if (!gaming.justCreated) co_return gaming;
    // Without its save the service calls the transfer new again next time.
    if (co_await RemoteTask::Save(gaming.profileId, gaming.id, std::move(profile), JsonObject()) < 1)
        co_return std::nullopt;
    OnProfilesJoined();
    co_return gaming;
}
