#pragma once

#include "core/time/DateTime.h"
#include "engine/object/Task.h"
#include "online/legacy/ProfilePreview.h"

// Offers the player a preview of his save on the older profile server, when that is ahead of the device's.
class ProfileLoader : public ProfilePreview {
    OBJECT(ProfileLoader, ProfilePreview)
public:
    struct CloudInfo {
        int Level = 0;
        DateTime SaveTime;   // on the device's clock
        int ServerTime = 0;  // the same on the server's
    };

    ProfileLoader() { DialogTitle = "Cloud Save"; }
    // The scene's; null without one.
    static ProfileLoader* Instance() { return instance; }

    // None when the server has no save of that user, or gives no usable answer.
    static Task<std::optional<CloudInfo>> AskCloud(std::string userId);
    // After a login, once the player's id is known.
    void ReturnProfileInfo(bool success);
    // The same for one who is logged in already.
    void AskAtStart();
    // AskCloud for the player.
    RoutineHandle CheckUploadedProfile(Callback<std::optional<CloudInfo>> completion);
    void CheckProfileTime(std::optional<CloudInfo> info);
    void DoLoad();

    static std::string DisabeSaves(bool& allowed);

    void OnWake() override { instance = this; }

protected:
    std::string BlockSaves(bool& allowed) override { return DisabeSaves(allowed); }
    void OnPlayerLoaded(Player& player, bool isFirstLoad) override;
    void OnTurnedDown() override;
    void ShowFailure() override;

private:
    static inline Ref<ProfileLoader> instance;

    StringLocale LoadMessage = "There is a newer savegame in the Cloud.\n<color=#FFC923FF>Level {0}, {1}</color>\n"
                               "Do you wish to preview it? Loading may take some time.";
    StringLocale LoadConfirm = "Preview", LoadRefuse = "Cancel";
    StringLocale LoadFailedMessage = "Failed to load profile. Try again later by reconnecting to Facebook.";
    StringLocale LoadFailedOK = "OK.";
    int levelOnServer = 0, timeOnServer = 0;  // of the save that is offered
};
