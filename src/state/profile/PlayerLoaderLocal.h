#pragma once

#include "state/profile/PlayerLoaderBase.h"

// Keeps the profile in the device's preferences, with the states at the two last starts of the game as backups.
class PlayerLoaderLocal : public PlayerLoaderBase {
    OBJECT(PlayerLoaderLocal, PlayerLoaderBase)
public:
    // The newest first.
    static constexpr std::array<std::string_view, 3> Slots = {"data_0", "data_1", "data_2"};

    Routine Load(Player& player, ProfileDictionary& profile) override;
    bool GaveBackup() const override { return given > 0; }
    bool GiveOlder(std::string_view whyNot, ProfileDictionary& profile) override;
    void OnLoadFailed() override;
    void OnFirstLoadSucceeded() override;
    void BeginSave(Player& player, const ProfileDictionary& profile) override;
    bool FinishSave() override;
    bool Replace(Player& player, const ProfileDictionary& farm) override;
    void Delete(Player& player) override;

private:
    // The first that opens from that place on.
    bool Open(size_t place, ProfileDictionary& profile);

    size_t given = 0;        // by its place among the slots
    std::string loadedText;  // empty when it came from a backup
    std::string failures;
    bool holdsOtherFarm = false;  // than the one that is saved next
};
