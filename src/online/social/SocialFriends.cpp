/*
 * Maintains the friends of SocialManager and loads their profiles. Lists arriving from the
 * networks are merged into the one shared list, after which the service is asked for the profile
 * ids still lacking. Profiles are fetched one at a time: DownLoadProfile marks a person, CheckLoad
 * picks one, and ProfileLoader calls CheckLoad again when it is done, until nobody is marked.
 */
#include "online/social/SocialManager.h"

#include "core/time/Clocks.h"
#include "engine/system/Log.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteData.h"

namespace {

constexpr int botGamingId = 1, botLevel = 25;
// An older request for a profile counts as stuck.
constexpr int64_t profileWaitSeconds = 14;

void TakeProfileIds(JsonArray answer) {
    // The keys are views into the records' own ids, so neither the list nor the ids may change
    // while this map is in use. If two people share an id, the first in the list gets the answer.
    std::map<std::pair<std::string_view, std::string_view>, SocialData*> people;
    for (SocialData* person : SocialManager::friends)
        for (const SocialID& entry : person->Socials()) people.try_emplace({entry.networkName, entry.id}, person);
    for (const JsonValue& value : answer) {
        JsonObject entry = value.AsObject();
        std::string id = entry.Get("id", ""), network = entry.Get("net", "");
        const int profileId = entry.Get("pid", 0);
        if (id.empty() || network.empty() || profileId < 1) continue;
        if (auto found = people.find({network, id}); found != people.end()) found->second->ProfileId = profileId;
    }
}

}

// The list

SocialData* SocialManager::FindFriend(std::string_view id, std::string_view network) {
    // GetSocialId gives an empty text for a person without that network, so an empty id would
    // match the first of these.
    if (!id.empty())
        for (SocialData* person : friends)
            if (person->GetSocialId(network) == id) return person;
    return nullptr;
}

void SocialManager::GetFriends(SocialWrapper* wrapper) {
    if (!wrapper || !wrapper->IsLoggedIn()) return;
    wrapper->GetFriends({wrapper, [wrapper](FriendList& loaded) { MergeFriends(wrapper->GetName(), loaded); }});
}

// Nobody is removed here. With "7" known and "7", "8", "8" loaded, the first updates, the second
// is added and the third updates the one just added.
void SocialManager::MergeFriends(std::string_view network, FriendList& loaded) {
    NameMap<SocialData*> known;  // by id
    for (SocialData* person : friends) known.emplace(person->GetSocialId(network), person);
    for (Owned<SocialData>& person : loaded) {
        const std::string& id = person->GetSocialId(network);
        // People lacking this network are in the map under the empty id; without this line a
        // nameless arrival would be merged into one of them.
        if (id.empty()) continue;
        const auto [same, isNew] = known.emplace(id, person.Get());
        // Only ownership moves; the pointer put into the map above stays good for later
        // duplicates.
        if (isNew) friends.push_back(std::move(person));
        else same->second->Update(person);
    }
    OnFriendsLoaded(friends);
    UpdateIDs();
}

void SocialManager::UpdateIDs() {
    JsonArray ids;
    for (const SocialData* person : friends)
        if (person->ProfileId < 1 && !person->Socials().empty()) ids.Add(person->GETSocials());
    if (ids.Count() == 0 || !Current()) return;
    RemoteData::Current()->GetIDs({{"ids", ids}, {"gid", Remote::VostekGameId()}}, {Current(), &TakeProfileIds});
}

void SocialManager::AddBot() {
    // Bot() also searches the list, so a bot restored from a save is reused, not added twice.
    if (!Bot()) {
        bot = friends.insert(friends.begin(), Make<SocialData>())->Get();
        bot->SetId(botName);
        bot->GamingId = botGamingId;
        bot->level = botLevel;
    }
    bot->name = botTitle.Text();  // the saved one may be of another language
}

SocialData* SocialManager::Bot() {
    if (!bot && Current()) bot = FindFriend(Current()->botName);
    return bot;
}

bool SocialManager::IsBot(int gamingId) { return Bot() && Bot()->GamingId == gamingId; }
bool SocialManager::IsBot(std::string_view id) { return Current() && Current()->botName == id; }

// Their profiles

void SocialManager::DownLoadProfile(SocialData& person) {
    switch (person.Status()) {
    case SocialData::SaveStatus::Unavailable: person.lastLoadTime = SocialData::Marked; break;
    case SocialData::SaveStatus::WaitingForResponse: break;
    case SocialData::SaveStatus::Available: Log::Error("Alredy loaded "); break;
    }
    if (Current()) Current()->CheckLoad();
}

void SocialManager::OnClockSetBack() {
    for (SocialData* person : friends) person->lastLoadTime = Clocks::Bounded(person->lastLoadTime, 0);
}

void SocialManager::CheckLoad() {
    SocialData* next = nullptr;
    for (SocialData* person : friends) {
        // One fresh request holds up all others. Started 10 seconds ago, it still blocks; after 15
        // it is stuck and may itself be asked again.
        if (person->profileLoading && Clocks::Time() - person->lastLoadTime <= profileWaitSeconds) return;
        // Later matches replace earlier ones, so the last in the list goes first.
        if (person->profileLoading || person->lastLoadTime < 0) next = person;
    }
    if (next) StartRoutine(loader, ProfileLoader(next));
}

Routine SocialManager::ProfileLoader(Ref<SocialData> person) {
    co_await person->ProfileLoader();
    // Goes on to the next marked person, also when this request got no answer.
    CheckLoad();
}
