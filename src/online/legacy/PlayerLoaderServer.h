#pragma once

#include "engine/object/Task.h"
#include "state/profile/PlayerLoaderLocal.h"

// Keeps the profile on the older profile server, and a copy on the device for when that doesn't answer.
class PlayerLoaderServer : public PlayerLoaderLocal {
    OBJECT(PlayerLoaderServer, PlayerLoaderLocal)
public:
    // With neither an answer nor a copy it goes on asking.
    Routine Load(Player& player, ProfileDictionary& profile) override;
    bool GaveBackup() const override { return gaveCopy && PlayerLoaderLocal::GaveBackup(); }
    // It would be uploaded over the newest, which can be repaired there.
    bool GiveOlder(std::string_view, ProfileDictionary&) override { return false; }
    // Only the device's copy is waited for; the upload goes its own way, except for a preview.
    void BeginSave(Player& player, const ProfileDictionary& profile) override;
    // With every preference of the device. The program ends when the server has been told.
    void Delete(Player& player) override;

private:
    Task<> Send(ProfileDictionary profile, std::string userId);

    int saves = 0;
    bool gaveCopy = false;
};
