#pragma once

#include "engine/object/Event.h"
#include "engine/object/Owned.h"
#include "engine/object/Routine.h"
#include "engine/system/Disk.h"
#include "engine/system/Json.h"

namespace Engine {
class Texture;
}
class SocialWrapper;

// Who somebody is on one network.
struct SocialID {
    static SocialID FromJson(const JsonObject& json) { return {json.Get("id", ""), json.Get("net", "")}; }
    JsonObject Serialize() const { return {{"id", id}, {"net", networkName}}; }

    std::string id, networkName;
};

// A game of the player's account, and who he is there.
struct SocialGame {
    JsonObject Serialize() const { return {{"name", name}, {"social", socialID.Serialize()}, {"gameId", gameId}}; }

    std::string name, gameId;
    SocialID socialID;
};

// A person: the player or a friend. Every load of the own profile replaces all records, so keep one by Ref, or by id.
class SocialData : public Object {
public:
    enum class SaveStatus : uint8_t { Unavailable, WaitingForResponse, Available };
    // The network whose id names a person in the game.
    static constexpr std::string_view MainNetwork = "fb";
    // In bytes. What a network sends is saved with the farm, and a longer id or name is none.
    static constexpr size_t LongestId = 128, LongestName = 512;
    // As lastLoadTime: his profile is wanted.
    static constexpr int64_t Marked = -1;

    SocialData();
    explicit SocialData(const JsonObject& saved);
    ~SocialData() override;
    JsonObject Serialize() const;

    // Empty when he has none on that network.
    const std::string& id() const { return GetSocialId(MainNetwork); }
    const std::string& GetSocialId(std::string_view network) const;
    void SetId(std::string_view value) { SetSocialId(MainNetwork, value); }
    void SetSocialId(std::string_view network, std::string_view value);
    void SetSocialId(const SocialID& value) { SetSocialId(value.networkName, value.id); }
    void SetSocialId(const SocialWrapper& wrapper, std::string_view value);
    const std::vector<SocialID>& Socials() const { return social; }
    // None when he has no ids.
    JsonArray GETSocials() const;
    // Takes the other's name and network ids, and those ids of the profile service that this one lacks.
    void Update(const SocialData* other);

    SaveStatus Status() const;
    // Asks for his profile; see SocialManager::DownLoadProfile.
    Routine ProfileLoader();

    Texture* Photo() const;
    // The one before is destroyed.
    void SetPhoto(Owned<Texture> value);
    Owned<Texture> ReleasePhotoReference();
    // Downloads it from the first network that has it; see SocialManager::LoadIcon.
    Routine loadIcon();
    static Disk::Path basePath();
    Disk::Path PhotoPath() const;
    // An id is outside input. So written, it is one plain step of a path, on the disk and on the web.
    static std::string AsPathStep(std::string_view id);

    // His profile has come, or the word that he has none. Not raised when the server gave no answer.
    Event<SocialData&, SaveStatus> OnServerResponse;
    int GamingId = 0, ProfileId = 0;
    std::string name;
    int level = 0;
    int64_t lastLoadTime = 0;  // on the game clock
    bool profileLoading = false;
    bool hasNoFarm = false;  // so the server says

private:
    std::vector<SocialID> social;
    Owned<Texture> photo;
};
ENUM(SocialData::SaveStatus, Unavailable, WaitingForResponse, Available)
