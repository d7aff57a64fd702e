#pragma once

#include "engine/object/Task.h"
#include "engine/system/Disk.h"
#include "online/legacy/ProfilePreview.h"
#include "state/profile/ProfileDictionary.h"

// Hands the farm on to a newer edition of the game, through a file in the storage that both see. Every edition has
// both halves: it offers a preview of a file left for it, and else asks the content server whether it is outdated.
class ProfileTransfer : public ProfilePreview {
    OBJECT(ProfileTransfer, ProfilePreview)
public:
    ProfileTransfer();

    // From the load on, until the player has answered; also while the file is still being read.
    static bool IsOffering();

    void CheckTransfer(Player& player, bool isFirstLoad);
    // Previews a profile in the form in which a device stores it. The callback learns whether it became this one's.
    void DoLoad(std::string_view profileText, Callback<bool> finished);

    void OnWake() override;

protected:
    std::string BlockSaves(bool& allowed) override;
    void ShowFailure() override;

private:
    struct Successor {
        std::string identifier, store;
    };

    Routine Check();
    // Whether there is a file to offer.
    Task<bool> TryLoad();
    void OfferFile(Disk::Path file, std::string text);
    void AskToDelete(Disk::Path file);
    Routine AwaitAnswer();
    Routine LoadPreview(ProfileDictionary profile);

    Routine TrySave();
    void OfferDownload(Successor successor);
    void Export(const Successor& successor);

    static inline Ref<ProfileTransfer> instance;

    bool isAnswered = false;  // or there is nothing to offer

    StringLocale TransferSaveMessage =
        "This game is outdated. Do you wish to download latest version and transfer your savegame there?\n"
        "<color=#FF0000>In order to tranfer your savegame it's required to enable writing permissions on your SD "
        "card.</color>";
    StringLocale TransferConfirm = "Download";
    StringLocale TransferLoadMessage =
        "A transfered profile from other version of the game was found. Do you with to load it in preview mode? In "
        "case of error your current profile won't be affected.";
    StringLocale TransferLoadConfirm = "Load", TransferLoadDelete = "Delete";
    StringLocale PreviewModeFailMessage = "Failed to load transfered profile";
    std::string TransferFilename;  // nothing reads it
};
