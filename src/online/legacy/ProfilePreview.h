#pragma once

#include "core/Messages.h"
#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"

class Player;

// Another profile is loaded into the local player, who walks around in it while nothing is saved or uploaded, until
// he keeps it or goes back to the device's. A subclass brings the profile and the texts. One preview runs at a time.
class ProfilePreview : public Component {
    OBJECT(ProfilePreview, Component)
public:
    // From before the download until he has kept the profile, or his own has begun to load again.
    static bool IsRunning() { return running; }

    void ShowReplaceDialog();
    void DoReplace();
    void DoRevert();
    void RemindLater();

protected:
    // Saves the device's profile to come back to, and blocks further saves. When it can't, it tells the player why.
    // `finished` learns at the end whether the other profile has been stored in place of the device's.
    bool Begin(Callback<bool> finished = {});
    // Just before the other profile's load, and with its outcome; without a load, only the second.
    void BeforePreviewLoad();
    void AfterPreviewLoad(bool loaded);
    // Past the preview's own blocker; only while his own farm is still the loaded one.
    bool SaveOwnFarm();

    void Subscribe();
    void Unsubscribe();
    virtual std::string BlockSaves(bool& allowed) = 0;
    virtual void OnPlayerLoaded(Player&, bool /*isFirstLoad*/) {}
    virtual void OnTurnedDown() {}  // he has seen the other farm and goes back to his own
    virtual void ShowFailure() = 0;

    StringLocale DialogTitle;
    StringLocale PreviewModeMessage = "Profile loaded in <color=#FFC923FF>Preview Mode</color>. Do you want to replace "
                                      "your current savegame with this profile?";
    StringLocale PreviewModeReplace = "Replace", PreviewModeAskLater = "Wait", PreviewModeCancel = "Cancel";
    bool queuesDialogs = false;
    void Ask(Callback<int> answer, std::string message, std::vector<DialogButton> buttons) const;
    // What fetches and loads the other profile. It is stopped when the preview ends early.
    RoutineHandle bringing;

private:
    enum class Stage { None, Fetching, Loading, Shown, Leaving, Storing };

    std::string SaveOrSayWhyNot(Player& player);
    Routine KeepAsking(double firstWait);
    void OnAnswer(int button);
    // A lesson of the other farm may force a save.
    bool AllowStoring() { return false; }
    void OnBeforeLoad(Player& player, bool);
    void OnLoadFinished(Player& player, bool);
    void OnSaved(Player&) { Finish(true); }
    void Finish(bool replaced);

    static inline Ref<ProfilePreview> running;

    Stage stage = Stage::None;
    bool expectsLoad = false;
    int previews = 0;  // a dialog of an earlier one must not answer for this one
    Callback<bool> finished;
    RoutineHandle asking;
};
