/*
 * Holds what is known of one person: an id per network, a name, a level, a photo and the state of
 * his profile request. The record goes to JSON and back, and two routines fill in the profile and
 * the photo from outside. Both routines hold the record by Ref and test it again after a wait,
 * because it can be destroyed meanwhile. lastLoadTime and profileLoading together carry the state
 * of a request, and Status() derives its answer from them, so they must change together.
 */
#include "online/social/SocialData.h"

#include "core/time/Clocks.h"
#include "engine/draw/Texture.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/social/SocialManager.h"

namespace {

constexpr int64_t profileLifeSeconds = 86400;
// Far above what play makes.
constexpr int highestFriendLevel = 9999;
constexpr size_t mostNetworks = 64;

// The time is stamped when the request starts, not when it ends, since SocialManager::CheckLoad
// measures from it whether a request is stuck. Stamping also overwrites Marked, so a request that
// gets no answer is not repeated by itself.
Routine FetchProfileOf(Ref<SocialData> person) {
    if (!person) co_return;
    person->profileLoading = true;
    person->lastLoadTime = Clocks::Time();
    std::optional<ProfileDictionary> profile = co_await ServerDataTransfer::ProfileGet(person->id(), true);
    if (!person) co_return;
    person->profileLoading = false;
    if (!profile) co_return;

    // An empty profile is an answer, namely that there is none, while a missing one has already
    // left above. The bot is exempt, as it has no profile of its own to find.
    person->hasNoFarm = profile->empty() && !SocialManager::IsBot(person->id());
    if (auto text = profile->find(ProfileKey::Level); text != profile->end()) {
        // A level of 12000 becomes 9999 and one of -3 becomes 0. Text that is no number leaves the
        // former level.
        if (auto level = ParseNumber<int>(text->second)) person->level = std::clamp(*level, 0, highestFriendLevel);
        else Log::Write(LogType::Exception, "The level in a friend's profile is no number");
    }
    // Raised after profileLoading is cleared, so the status passed on is not WaitingForResponse.
    person->OnServerResponse(*person, person->Status());
}

Routine DownloadPhotoOf(Ref<SocialData> person) {
    if (!person || person->Socials().empty()) co_return;
    // The list is read afresh in each round, as the record may change or go while a download is
    // awaited. The networks are tried in their order until one has given a photo.
    for (size_t i = 0; person && i < person->Socials().size(); ++i) {
        if (SocialWrapper* wrapper = SocialManager::GetWrapper(person->Socials()[i].networkName))
            co_await wrapper->DownloadPicture(person);
        if (person && person->Photo()) break;
    }
    co_await NextFrame();
}

}

// Defined here because the record owns a Texture, which the header only declares.
SocialData::SocialData() = default;
SocialData::~SocialData() = default;

SocialData::SocialData(const JsonObject& saved)
    : GamingId(saved.GetWithin("gid", 0, 0, INT_MAX)), ProfileId(saved.GetWithin("pid", 0, 0, INT_MAX)),
      name(saved.Get("name", "")), level(saved.GetWithin("level", 0, 0, highestFriendLevel)),
      lastLoadTime(Clocks::Bounded(saved.GetWithin("lt", int64_t(0), 0, Clocks::LastSecond), 0)) {
    JsonArray ids = saved.GetArray("sids");
    // A save without the list has only the main network's id. With the list, "id" is ignored.
    if (!ids) SetId(saved.Get("id", ""));
    for (const JsonValue& entry : ids)
        if (entry.IsObject() && social.size() < mostNetworks) SetSocialId(SocialID::FromJson(entry.AsObject()));
}

JsonObject SocialData::Serialize() const {
    JsonObject json{{"id", id().empty() ? JsonValue() : JsonValue(id())}, {"name", name}};
    if (GamingId > 0) json.Set("gid", GamingId);
    if (ProfileId > 0) json.Set("pid", ProfileId);
    // A marked, running or outdated request is left out, so after a restart it reads as not
    // loaded.
    if (lastLoadTime > 0 && Clocks::Time() - lastLoadTime < profileLifeSeconds && !profileLoading)
        json.Set("lt", ToText(lastLoadTime));
    if (level > 0) json.Set("level", level);
    if (!social.empty()) json.Set("sids", GETSocials());
    return json;
}

// Ids

const std::string& SocialData::GetSocialId(std::string_view network) const {
    static const std::string none;
    auto found = std::ranges::find(social, network, &SocialID::networkName);
    return found != social.end() ? found->id : none;
}

void SocialData::SetSocialId(std::string_view network, std::string_view value) {
    // Too long an id is dropped whole, not cut, and the one held before stays.
    if (value.size() > LongestId) return;
    auto found = std::ranges::find(social, network, &SocialID::networkName);
    if (found != social.end()) found->id = std::string(value);
    else social.push_back({std::string(value), std::string(network)});
}

void SocialData::SetSocialId(const SocialWrapper& wrapper, std::string_view value) {
    SetSocialId(wrapper.GetName(), value);
}

JsonArray SocialData::GETSocials() const {
    if (social.empty()) return nullptr;
    JsonArray ids;
    for (const SocialID& entry : social) ids.Add(entry.Serialize());
    return ids;
}

// Network ids are overwritten, but GamingId and ProfileId are only filled in. With ProfileId 5
// here and 7 there, 5 stays; with 0 here, it becomes 7.
void SocialData::Update(const SocialData* other) {
    if (!other) return;
    if (!other->name.empty()) name = other->name;
    for (size_t i = other->social.size(); i-- > 0;) SetSocialId(other->social[i]);
    if (GamingId < 1 && other->GamingId > 0) GamingId = other->GamingId;
    if (ProfileId < 1 && other->ProfileId > 0) ProfileId = other->ProfileId;
}

// His profile

SocialData::SaveStatus SocialData::Status() const {
    if (profileLoading) return SaveStatus::WaitingForResponse;
    // Marked is negative and so passes this test. A profile exactly 86400 seconds old still
    // counts; one second more and it is Unavailable.
    if (lastLoadTime > 0 && Clocks::Time() - lastLoadTime > profileLifeSeconds) return SaveStatus::Unavailable;
    return !id().empty() && Preferences::Has(id()) ? SaveStatus::Available : SaveStatus::Unavailable;
}

Routine SocialData::ProfileLoader() { return FetchProfileOf(this); }

// His photo

Texture* SocialData::Photo() const { return photo; }
Owned<Texture> SocialData::ReleasePhotoReference() { return std::move(photo); }

void SocialData::SetPhoto(Owned<Texture> value) {
    // Both would own the same texture, so the parameter gives it up; otherwise its destructor
    // would destroy the photo that is kept.
    if (value.Get() == photo.Get()) value.Release();
    else photo = std::move(value);
}

Routine SocialData::loadIcon() { return DownloadPhotoOf(this); }

Disk::Path SocialData::basePath() { return Disk::SaveFolder() / "FBTextures"; }
Disk::Path SocialData::PhotoPath() const { return basePath() / (AsPathStep(id()) + ".png"); }

std::string SocialData::AsPathStep(std::string_view id) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string step;
    // Unsigned, so that the shift gives 0 to 15 and isalnum gets a valid argument. "a.b/c" becomes
    // "a%2Eb%2Fc". The percent sign is itself escaped, so two different ids can't give the same
    // step.
    for (unsigned char c : id) {
        if ((c < 128 && std::isalnum(c)) || c == '-' || c == '_') step += char(c);
        else step += {'%', digits[c >> 4], digits[c & 15]};
    }
    return step;
}
