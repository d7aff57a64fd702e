/*
 * Runs the social section: it creates a wrapper per network, logs in and out, and keeps the
 * player's own record and the friends across saves. The first load of the player starts the
 * wrappers named in SocialConnected. Once a wrapper is ready or logged in, GetMyInfo takes over
 * the own record, reports it to the service and goes on to GetGames, which ends in TransferProfile
 * for an older farm. The friends are asked for alongside. The list and the own record are static,
 * so only the current section may fill or clear them.
 */
#include "online/social/SocialManager.h"

#include "core/language/Language.h"
#include "core/platform/CurrentBundle.h"
#include "core/platform/NativeTools.h"
#include "core/time/Clocks.h"
#include "engine/draw/Texture.h"
#include "engine/object/Fields.h"
#include "engine/object/TaskGate.h"
#include "engine/system/Log.h"
#include "online/legacy/ProfileLoader.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/network/ServerAddresses.h"
#include "online/network/ServerConfig.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteData.h"
#include "online/social/SocialNetwork.h"

FIELDS(SocialManager, SocialConnected, addBot, botName, botTitle, applyMask, maskRadius, PreventPostingFriends,
       PreventPostingSelf)

// Fewer are no farm.
static constexpr size_t fewestKeysOfAFarm = 4;

// The section

bool SocialManager::IsServiceOn() {
    return SocialNetwork::Instance() || !ServerAddresses::Of(WebService::Social).empty();
}

void SocialManager::OnWake() {
    // A second section switches itself off and subscribes to nothing. The flag is kept because
    // OnDestroy and Deserialize need the same answer later.
    isOwn = Current() == this;
    if (!isOwn) return GetObject().SetActive(false);
    Player::OnAfterLoaded.AddOnce<&SocialManager::OnAfterLoaded>(this);
    SocialWrapper::OnInitComplete.AddOnce<&SocialManager::OnWrapperReady>(this);
    SocialWrapper::OnLogin.AddOnce<&SocialManager::OnWrapperLogin>(this);
    Clocks::OnSetBack.AddOnce<&SocialManager::OnClockSetBack>(this);
    // The player may have been loaded before this object woke, and the event would then have been
    // missed.
    if (GetPlayer()->LoadingPhase() >= Player::LoadPhase::AfterLoad) OnAfterLoaded(*GetPlayer(), true);
}

void SocialManager::OnDestroy() {
    // A surplus section must leave the shared list and record alone when it goes.
    if (!isOwn) return;
    friends.clear();
    ownRecord.Reset();
}

// Also called for the farm of somebody else. His level as just loaded is then copied to his friend
// record, if he has one.
void SocialManager::OnAfterLoaded(Player& loaded, bool isFirstLoad) {
    const bool isMe = Player::IsCurrent(&loaded);
    if (isMe && isFirstLoad) StartUp();
    else if (SocialData* host = FindFriend(loaded.UserId())) host->level = loaded.Level();
    if (isMe && addBot && IsServiceOn()) AddBot();
    // Deserialize sets the flag when a reload has lost friends. It is cleared as it is read, so
    // the networks are asked once for each such reload.
    if (isMe && !isFirstLoad && std::exchange(lacksFriends, false))
        for (SocialWrapper* wrapper : SocialAvailable()) OnWrapperReady(*wrapper);
}

void SocialManager::StartUp() {
    // Must come first, as GetWrapper below searches what this creates. Networks not in
    // SocialConnected stay uninitialized until Login needs them.
    CreateWrappers();
    for (size_t i = SocialConnected.size(); i-- > 0;)
        if (SocialWrapper* wrapper = GetWrapper(SocialConnected[i])) wrapper->Init();
    CurrentBundle::InfoCollector.AddOnce<&SocialManager::ReportIds>();
}

void SocialManager::CreateWrappers() {
    if (!socials.empty() || !IsServiceOn()) return;
    // Wrappers are found by their registered type, so a new network needs no entry here. Each sits
    // on its own child object.
    for (const TypeInfo* type : Types::DerivedFrom<SocialWrapper>()) {
        Component* made = SceneObject::Create(type->name, &GetObject()).AddComponent(*type);
        if (auto* wrapper = dynamic_cast<SocialWrapper*>(made)) socials.push_back(wrapper);
        else Log::Error(Format("Can't add wrapper {0}", type->name));
    }
}

JsonObject SocialManager::Serialize() {
    JsonArray people, networks;
    for (const SocialData* person : friends) people.Add(person->Serialize());
    for (const std::string& network : SocialConnected) networks.Add(network);
    JsonObject json{{"friends", people}};
    if (networks.Count() > 0) json.Set("soc", networks);
    if (ownRecord) json.Set("pl", ownRecord->Serialize());
    return json;
}

void SocialManager::Deserialize(const JsonObject& json) {
    if (!isOwn) return;
    // Serialize omits "soc" when there are no networks, and a save without it leaves the present
    // list as it is.
    if (JsonArray networks = json.GetArray("soc")) {
        SocialConnected.clear();
        for (const JsonValue& network : networks)
            if (network.IsText()) SocialConnected.emplace_back(network.AsText());
    }

    // The former records live until the end of this function, long enough to hand over their
    // photos. After that, plain pointers to them are dangling.
    const FriendList former = std::exchange(friends, {});
    NameMap<SocialData*> formerById;
    for (SocialData* person : former) formerById.emplace(person->id(), person);
    for (const JsonValue& saved : json.GetArray("friends")) {
        if (!saved.IsObject()) continue;
        SocialData& person = *friends.emplace_back(Make<SocialData>(saved.AsObject()));
        if (auto same = formerById.find(person.id()); same != formerById.end()) {
            // A photo is not part of the save, so it would otherwise have to be downloaded again
            // after every load.
            person.SetPhoto(same->second->ReleasePhotoReference());
            formerById.erase(same);
        }
    }
    // What remains was in the former list but not in the save. Having had A and B and loading A
    // and C, B remains and the flag is set.
    lacksFriends = !formerById.empty();

    if (JsonObject own = json.GetObject("pl")) {
        SetPlayer(Make<SocialData>(own));
        GetPlayer()->SetSocialId(ownRecord->id());
    }
}

void SocialManager::ReportIds(std::string& report) {
    std::string ids;
    if (ownRecord)
        for (const SocialID& entry : ownRecord->Socials()) ids += Format("{0}: {1}; ", entry.networkName, entry.id);
    report += Format("\r\nSocial IDs [ {0} ]\r\n", ids.empty() ? "n/c" : ids);
}

// Logging in

SocialWrapper* SocialManager::GetWrapper(std::string_view name) {
    if (SocialManager* section = Current())
        for (SocialWrapper* wrapper : section->socials)
            if (wrapper && wrapper->GetName() == name) return wrapper;
    return nullptr;
}

std::vector<SocialWrapper*> SocialManager::SocialAvailable() {
    std::vector<SocialWrapper*> wrappers;
    if (SocialManager* section = Current())
        for (SocialWrapper* wrapper : section->socials)
            if (wrapper) wrappers.push_back(wrapper);
    return wrappers;
}

void SocialManager::Login(SocialWrapper* wrapper, Callback<> onLoggedIn) {
    if (!wrapper) return;
    SocialWrapper::Completion loggedIn([onLoggedIn](SocialWrapper&) { onLoggedIn(); });
    // A wrapper that isn't initialized gets the login as the completion of its Init, so the caller
    // needn't care about the order.
    if (wrapper->IsInitialized()) wrapper->Login(loggedIn);
    else wrapper->Init(SocialWrapper::Completion([loggedIn](SocialWrapper& ready) { ready.Login(loggedIn); }));
}

void SocialManager::Logout(SocialWrapper* wrapper, Callback<> onLoggedOut) {
    // Without a wrapper the callback still runs. With one that is not logged in, nothing happens
    // and the callback is not called.
    if (wrapper && !(wrapper->IsInitialized() && wrapper->IsLoggedIn())) return;
    if (wrapper) wrapper->Logout();
    onLoggedOut();
}

void SocialManager::OnWrapperReady(SocialWrapper& wrapper) {
    if (!wrapper.IsLoggedIn()) return;
    GetMyInfo(&wrapper);
    GetFriends(&wrapper);
}

void SocialManager::OnWrapperLogin(SocialWrapper& wrapper, bool succeeded) {
    // Listeners hear of a failed login too; only a successful one goes on to load anything.
    OnLogin(succeeded, &wrapper);
    if (!succeeded) return;
    // His cloud save is kept under his id, which only the record tells.
    GetMyInfo(&wrapper, Callback<SocialData&>([](SocialData&) {
        // This callback runs after TakeOwnRecord has given the player his social id. The leading
        // colons are needed because SocialManager has a method of the same name.
        if (auto* cloud = ::ProfileLoader::Instance()) cloud->ReturnProfileInfo(true);
    }));
    GetFriends(&wrapper);
}

// The own record

void SocialManager::SetPlayer(Owned<SocialData> record) {
    Log::Info("Set player");
    ownRecord = std::move(record);
}

void SocialManager::TakeOwnRecord(Owned<SocialData>& record) {
    Player& me = *Player::Current();
    // A preview has fixed his user id to the account of that time, which would hide another.
    if (ownRecord && me.UserId() == ownRecord->id()) me.SetUserId("");
    // An existing record is updated in place, so references to it stay good, and ids the new one
    // lacks are kept. Only the first record is moved from the caller.
    if (ownRecord) ownRecord->Update(record);
    else SetPlayer(std::move(record));
    me.SetSocialId(ownRecord->id());
}

void SocialManager::GetMyInfo(SocialWrapper* wrapper, Callback<SocialData&> callback) {
    if (!wrapper) return;
    // The order matters: the callback and the report to the service both read ownRecord, which can
    // be null until TakeOwnRecord has run.
    auto receive = [wrapper, callback](Owned<SocialData>& record) {
        TakeOwnRecord(record);
        callback(*ownRecord);
        std::string network(wrapper->GetName());
        RemoteData::Current()->SocialLoggedIn(network, ownRecord->GetSocialId(network), wrapper->GetSocialGameId());
        GetGames(wrapper);
    };
    wrapper->GetMyInfo({wrapper, receive});
}

void SocialManager::GetGames(SocialWrapper* wrapper, Callback<const SocialWrapper::Games&> callback) {
    if (!wrapper) return;
    auto receive = [wrapper, callback](const SocialWrapper::Games* games) {
        if (games) {
            JsonArray described;
            for (const SocialGame& game : *games) described.Add(game.Serialize());
            RemoteData::Current()->SetGames(described);
            callback(*games);
        }
        // Outside the condition, so an older farm is looked for even when the network gave no
        // games.
        TransferProfile(wrapper);
    };
    wrapper->GetGames({wrapper, receive});
}

Task<> SocialManager::TransferProfile(Ref<SocialWrapper> wrapper) {
    // The service calls a transfer new until its save has come, so two at once would both be offered.
    static TaskGate transfers;
    // The permit is a local, held through every wait below and given back at whichever exit is
    // taken.
    TaskGate::Permit permit = co_await transfers.Enter();
    // Tested only after the wait for the gate, during which the wrapper may have gone or its user
    // logged out.
    if (!wrapper || wrapper->GetName() != SocialData::MainNetwork || wrapper->UserId().empty()) co_return;
    std::optional<ProfileDictionary> farm = co_await ServerDataTransfer::ProfileGet(wrapper->UserId(), true);
    // No answer and too small a profile end alike: 3 keys stop here, 4 go on.
    if (!farm || farm->size() < fewestKeysOfAFarm) co_return;
    // After a login the farm that he plays here is sent there as well.
    if (ProfileText(*farm, ProfileKey::Device) == NativeTools::IMEI()) co_return;
    std::optional<Gaming> gaming = co_await Remote::StoreOldProfile(*farm);
    // A farm that the service already had is stored without being offered to the player.
    if (gaming && gaming->justCreated) OnOldGamingFound(*gaming);
}

// Posts

void SocialManager::PostLevelUp(SocialWrapper* wrapper, int level) {
    if (!wrapper) return;
    Player::Current()->Save();
    wrapper->Share(ServerConfig::FormumURL(), Language::Get("lvl_up_post_title", level),
                   Language::Get("lvl_up_post", level), ServerConfig::BannerURL());
}

void SocialManager::InviteFriends(SocialWrapper* wrapper, std::string title, std::string message, int maximum,
                                  FriendSelectionType selection) {
    if (wrapper) wrapper->InviteFriends(std::move(title), std::move(message), selection, maximum);
}

// InviteFriends ignores a null wrapper, so none is checked for here. The maximum of -1 reaches the
// wrapper unchanged.
void SocialManager::AppRequest() { InviteFriends(Facebook(), "", "Please Help", -1, FriendSelectionType::NON_PLAYERS); }
void SocialManager::OpenGroupFBApp() { ServerConfig::OpenForum(); }
