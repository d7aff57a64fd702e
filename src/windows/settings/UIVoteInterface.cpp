/*
 * Decides when to ask for a rating and handles the answer. A load of the profile starts the
 * listening for experience; once enough is reached, the prompt is queued with a delay and then
 * waits for its turn before LoadData opens the window. Opening marks the day as used, and a vote
 * runs the stored callback, which sets didVote and leads to the store. The vote state is static,
 * while the subscriptions and the queued prompt belong to the window object.
 */
#include "windows/settings/UIVoteInterface.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/platform/CurrentBundle.h"
#include "core/platform/NativeTools.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/profiles/Players.h"
#include "services/bank/BundleDataBilling.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/items/PlayerItems.h"
#include "state/player/PlayerData.h"
#include "state/player/StartingLevel.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "windows/settings/UISettingsInterface.h"

FIELDS(UIVoteInterface, closeButton, reportButton, voteButton, starsButton, hintText, ShowAtLevel, ShowAtExperience,
       maxShowCount)

static constexpr int secondsBeforePrompt = 5;
static constexpr float noStoreSeconds = 3.5f;

void UIVoteInterface::OnWake() {
    // A visited friend's load leaves the own state alone, so it can be saved during a visit too.
    PlayerData::SerializationSubscribe(
        "vote", this, [this](Player& player) -> JsonValue { return Serialize(player); },
        [this](Player& player, const JsonValue& saved) { Deserialize(player, saved.AsObject()); },
        {.SavedWhileVisiting = true});
    StartingLevel::OnReached.AddOnce<&UIVoteInterface::OnStartingLevel>(this);
}

void UIVoteInterface::OnStartingLevel(int level) {
    // Who starts above the level isn't asked on that day. With the default of 6, a start at 7
    // counts as shown, one at 6 does not.
    if (level > ShowAtLevel) MarkAsShown();
}

// The profile

JsonObject UIVoteInterface::Serialize(const Player& player) {
    // With maxShowCount 3, a stored count of 3 is saved as a vote. The default of -1 switches this
    // off.
    const bool hasVoted = didVote || (maxShowCount > 0 && showCount >= maxShowCount);
    // Clears the flag of an earlier day. A prompt of this day keeps it, or the player could be
    // asked twice.
    if (!hasVoted && player.IsDateChangedNow() && !WasShownThisDay()) shownToday = false;
    JsonObject saved;
    // A load tests just for the presence of "v", not its value, so the key must be absent while
    // there is no vote. The count is dropped with the vote.
    if (hasVoted) saved.Set("v", "1");
    else saved.Set("cnt", showCount);
    saved.Set("s", shownToday);
    return saved;
}

// The first save of a day finds the date changed, but the prompt may have come before it.
bool UIVoteInterface::WasShownThisDay() { return lastShown >= Clocks::ToTime(Clocks::LastMark(Clocks::DateTimeNow())); }

void UIVoteInterface::Deserialize(const Player& player, const JsonObject& saved) {
    // Taken off before the check, so that another load doesn't subscribe a second time. For a
    // player who isn't the current one it stays off, and the vote state below is left alone.
    PlayerItems::Current()->ItemsUpdatedEvent.Remove<&UIVoteInterface::ItemUpdate>(this);
    Delay::RemoveQueue(this);  // the farm for which it was due is left
    if (!Player::IsCurrent(&player)) return;
    lastShown = 0;
    showCount = saved.GetWithin("cnt", 0, 0, INT_MAX);
    // A flag saved on an earlier day no longer counts.
    shownToday = !player.IsDateChanged() && saved.Get("s", false);
    didVote = saved.Has("v");
    if (!didVote) PlayerItems::Current()->ItemsUpdatedEvent.Add<&UIVoteInterface::ItemUpdate>(this);
}

// When it comes

void UIVoteInterface::MarkAsShown() {
    shownToday = true;
    lastShown = Clocks::Time();
}

double UIVoteInterface::Experience() const { return PlayerItems::Current()->ItemCount(Item::ExperienceID()); }

void UIVoteInterface::ItemUpdate(int id, double) {
    if (id == Item::ExperienceID() && Experience() >= ShowAtExperience) ShowVoteInterface();
}

bool UIVoteInterface::IsVoteLevelReached() const {
    const int level = Player::Current()->Level();
    // With the defaults, level 6 passes from 20 experience on, and level 7 passes with none.
    return level > ShowAtLevel || (level == ShowAtLevel && Experience() >= ShowAtExperience);
}

void UIVoteInterface::ShowVoteInterface() {
    if (didVote || shownToday || !IsVoteLevelReached()) return;
    // Further gains must not queue a second prompt. Listening begins again with the next load.
    PlayerItems::Current()->ItemsUpdatedEvent.Remove<&UIVoteInterface::ItemUpdate>(this);
    Callback<> show(this, [] { Show(Callback<>([] { didVote = true; })); });
    // Queued under this object, so that Deserialize can remove it when another profile comes in.
    Delay::CallInQueueLate(show, this, secondsBeforePrompt);
}

void UIVoteInterface::Show(Callback<> onVote) {
    auto* window = GUIManager::GetWindow<UIVoteInterface>();
    if (window) ExQueueConditions::CallInTurn(window, {window, [window, onVote] { window->LoadData(onVote); }});
}

void UIVoteInterface::LoadData(Callback<> onVote) {
    // Below the veil of a visit it would be lost. The load at home asks again.
    if (Players::IsLoading() || Players::ActiveOrLoading() != Player::Current() || !Open()) return;
    // Set after the opening has succeeded, so a refused one leaves no callback behind.
    onClose = {this, [onVote] {
                   onVote();
                   if (!NativeTools::OpenURL(BundleDataBilling::StoreAppLink()))
                       Messages::Show(Language::Get("rate_no_store"), noStoreSeconds);
               }};
}

// The window

void UIVoteInterface::OnOpen() {
    hintText->SetText(Language::Get("rate_hint", CurrentBundle::PlatformName()));
    // Counts from the opening, whatever the answer, and for a window opened through Show as well.
    MarkAsShown();
    heard.To<&Self::Dismiss>(closeButton->OnClick);
    heard.To<&Self::Report>(reportButton->OnClick);
    heard.To<&Self::Vote>(voteButton->OnClick);
    if (starsButton) heard.To<&Self::Vote>(starsButton->OnClick);
    heard.To<&Self::Dismiss>(UITutorialInterface::onTutorialOpen);
}

void UIVoteInterface::OnClose() {
    // A closing without a vote drops the callback unrun.
    onClose = nullptr;
    heard.Stop();
}

void UIVoteInterface::Dismiss() { Close(); }

void UIVoteInterface::Help() { UISettingsInterface::Help(); }

void UIVoteInterface::Report() {
    Help();
    Close();
}

// The only closing that counts: the back key and a tap beside the window are no votes.
void UIVoteInterface::Vote() {
    // Taken out before Close, because OnClose clears it; the other way round the vote would be
    // lost.
    const Callback<> vote = std::exchange(onClose, {});
    Close();
    vote();
}
