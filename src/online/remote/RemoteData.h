#pragma once

#include "engine/object/Task.h"
#include "state/player/PlayerStored.h"

// Uploads the local player's game to the profile service after a load, a level-up and a pause, and remembers when.
class RemoteData : public PlayerStored<RemoteData> {
    OBJECT(RemoteData, PlayerStoredBase)
public:
    static constexpr std::string_view NameShort = "rm", NameFull = "RemoteData";
    // Seconds of the game clock from one upload to the next that isn't forced.
    static constexpr int64_t SaveTimeOut = 300;
    static constexpr int Skipped = -1;

    static int GamingId();
    static int ProfileId();
    int LastSaveId() const { return lastSaveId; }

    // The new save's id, 0 when it failed, or Skipped. It sends the profile as last saved, without saving first,
    // and never one that is only being previewed.
    Task<int> Save(bool force);

    // For the social manager.
    void SocialLoggedIn(std::string netName, std::string socialId, std::string socialGameId);
    Task<> GetIDs(JsonObject ids, Callback<JsonArray> action);
    Task<> SetGames(JsonArray data);

    std::string_view GetNameShort() const override { return NameShort; }
    std::string_view GetNameFull() const override { return NameFull; }
    bool CanSave() const override { return Player::IsCurrent(GetPlayer()); }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

    void OnStart() override;
    void OnApplicationPause(bool paused) override;

private:
    void OnAfterLoaded(Player& player, bool) { SaveIfOwn(player); }
    void SaveIfOwn(Player& player);

    int64_t lastSaveTime = 0;
    int lastSaveId = 0;
    int loads = 0;  // an upload says nothing of a profile that was loaded while it ran
};
