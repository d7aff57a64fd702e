#include "online/legacy/ProfilePreview.h"

#include "engine/object/Fields.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/player/Player.h"
#include "state/profile/PlayerLoaderBase.h"
#include "ui/windows/GUIManager.h"

FIELDS(ProfilePreview, DialogTitle, PreviewModeMessage, PreviewModeReplace, PreviewModeAskLater, PreviewModeCancel)

namespace {

constexpr float firstQuestionSeconds = 5, reminderSeconds = 15, failureSeconds = 3, refusalSeconds = 3.5f;
enum PreviewButton { Replace, AskLater, Cancel };
}

// Empty when a preview may begin. A farm that was never saved, or didn't load, has nothing that going back could lose.
std::string ProfilePreview::SaveOrSayWhyNot(Player& player) {
    if (IsRunning()) return Language::Get("preview_running");
    if (!Player::IsAtHome()) return Language::Get("preview_visiting");
    if (player.HasFailedToLoad()) return "";
    if (player.Loaded() && (SaveOwnFarm() || player.IsUnsavedProfile())) return "";
    return Language::Get("preview_not_saved");
}

// It counts as part of the preview, so that a loader that uploads keeps it on the device.
bool ProfilePreview::SaveOwnFarm() {
    const bool wasRunning = IsRunning();
    Unsubscribe();
    running = this;
    const bool stored = Player::Current()->Save();
    if (wasRunning) Subscribe();
    else running = nullptr;
    return stored;
}

bool ProfilePreview::Begin(Callback<bool> whenFinished) {
    if (!Player::Current()) return false;
    if (std::string refusal = SaveOrSayWhyNot(*Player::Current()); !refusal.empty()) {
        Messages::Show(refusal, refusalSeconds);
        return false;
    }
    Finish(false);
    finished = std::move(whenFinished);
    stage = Stage::Fetching;
    ++previews;
    Subscribe();
    Player::OnBeforeLoad.AddOnce<&ProfilePreview::OnBeforeLoad>(this);
    Player::OnLoadFinished.AddOnce<&ProfilePreview::OnLoadFinished>(this);
    return true;
}

void ProfilePreview::Subscribe() {
    running = this;
    Player::CanSave.AddOnce<&ProfilePreview::BlockSaves>(this);
    PlayerLoaderBase::CanStore.AddOnce<&ProfilePreview::AllowStoring>(this);
    Player::OnLoaded.AddOnce<&ProfilePreview::OnPlayerLoaded>(this);
}

void ProfilePreview::Unsubscribe() {
    if (running == this) running = nullptr;
    Player::CanSave.Remove<&ProfilePreview::BlockSaves>(this);
    PlayerLoaderBase::CanStore.Remove<&ProfilePreview::AllowStoring>(this);
    Player::OnLoaded.Remove<&ProfilePreview::OnPlayerLoaded>(this);
}

void ProfilePreview::BeforePreviewLoad() {
    GUIManager::CloseAllWindows();  // they show the farm that goes
    stage = Stage::Loading;
    expectsLoad = true;
}

void ProfilePreview::AfterPreviewLoad(bool loaded) {
    if (loaded) {
        stage = Stage::Shown;
        return StartRoutine(asking, KeepAsking(firstQuestionSeconds));
    }
    // Where no load began he is still on his own farm, and loading that again would only undo his last moves.
    if (stage == Stage::Fetching) Finish(false);
    else DoRevert();
    CallTimeout([this] { ShowFailure(); }, failureSeconds);
}

// Nothing is saved until he answers, so the question must reach him: not while a lesson keeps touches from it, and
// again when another dialog has taken its place, which gives no answer.
Routine ProfilePreview::KeepAsking(double firstWait) {
    co_await Seconds(firstWait);
    for (;;) {
        while (!Player::IsAtHome() ||
               !Delay::CheckQueueValid(ExQueueConditions::GetElements(QueueConditions::UIClickable)))
            co_await Seconds(1);
        ShowReplaceDialog();
        do co_await Seconds(reminderSeconds);
        while (!Delay::CheckQueueValid());
    }
}

void ProfilePreview::ShowReplaceDialog() {
    Callback<int> answer(this, [this, asked = previews](int button) {
        if (asked == previews) OnAnswer(button);
    });
    Ask(answer, PreviewModeMessage,
        {PreviewModeReplace, {PreviewModeAskLater, DialogButton::Blue}, {PreviewModeCancel, DialogButton::Red}});
}

void ProfilePreview::Ask(Callback<int> answer, std::string message, std::vector<DialogButton> buttons) const {
    if (queuesDialogs) Messages::ShowDialogQueued(DialogTitle, answer, message, buttons);
    else Messages::ShowDialog(DialogTitle, answer, message, buttons);
}

void ProfilePreview::OnAnswer(int button) {
    if (stage != Stage::Shown) return;
    if (!Player::IsAtHome() || (button != Replace && button != Cancel)) return RemindLater();
    if (button == Replace) return DoReplace();
    OnTurnedDown();
    DoRevert();
}

void ProfilePreview::RemindLater() {
    if (stage == Stage::Shown) StartRoutine(asking, KeepAsking(reminderSeconds));
}

void ProfilePreview::DoReplace() {
    if (stage != Stage::Shown) return;
    stage = Stage::Storing;
    asking.Stop();
    Unsubscribe();

    // A lesson of the new farm may refuse the save; the profile as it came is whole too.
    Player& player = *Player::Current();
    bool stored = player.Save();
    if (!stored) Guarded(this, [&] { stored = player.Loader()->Save(player, Player::GetLastLoadedProfile()); });
    if (stored) return Finish(true);
    Player::TellOfFailedSave();
    Player::OnSaved.AddOnce<&ProfilePreview::OnSaved>(this);
}

// Saves stay blocked until the load begins: a loader may take its time, and the other farm is shown meanwhile.
void ProfilePreview::DoRevert() {
    if (stage != Stage::Shown && stage != Stage::Loading) return;
    stage = Stage::Leaving;
    asking.Stop();
    GUIManager::CloseAllWindows();
    Player::Current()->Load();
}

// Whoever loads the local player anew, as the way home from a visit does, takes the previewed farm away.
void ProfilePreview::OnBeforeLoad(Player& player, bool) {
    if (Player::IsCurrent(&player) && !std::exchange(expectsLoad, false)) Finish(false);
}

// The device's profile could not be fetched, so its load never began.
void ProfilePreview::OnLoadFinished(Player& player, bool) {
    if (Player::IsCurrent(&player) && stage == Stage::Leaving) Finish(false);
}

void ProfilePreview::Finish(bool replaced) {
    stage = Stage::None;
    bringing.Stop();
    asking.Stop();
    Unsubscribe();
    Player::OnBeforeLoad.Remove<&ProfilePreview::OnBeforeLoad>(this);
    Player::OnLoadFinished.Remove<&ProfilePreview::OnLoadFinished>(this);
    Player::OnSaved.Remove<&ProfilePreview::OnSaved>(this);
    std::exchange(finished, {})(replaced);
}
