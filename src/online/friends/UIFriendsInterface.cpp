/*
 * Opens the friends window if the player may use it, and fills button, list and note in Init,
 * again whenever friends are loaded. Init also starts a routine that asks the server about one
 * friend after another and stamps lastLoadTime, from which IsDue tells who is to be asked. What
 * OnOpen listens to hangs on heard, so OnClose ends it in one call.
 */
#include "online/friends/UIFriendsInterface.h"

#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/friends/FriendsIcon.h"
#include "online/legacy/ServerDataTransfer.h"
#include "online/social/SocialManager.h"
#include "presentation/switching/ModeSwitcher.h"
#include "ui/requests/GUIController.h"
#include "ui/scrolling/PooledScrollPanel.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/messages/SoaringText.h"

FIELDS(UIFriendsInterface, closeButton, facebookButton, facebookButtonMode, friendsList, note, ProfileLoadCooldown)

void UIFriendsInterface::Show() { GUIManager::OpenWindow<UIFriendsInterface>(); }

// Listens from waking on, since the call has to reach the window while it is closed.
void UIFriendsInterface::OnWake() { GUIController::CallFriends.AddOnce<&UIFriendsInterface::CallOpen>(this); }

bool UIFriendsInterface::TryOpen() {
    if (Player::FBAvailible()) return WindowBase::TryOpen();
    SoaringText::Show(Player::FBLevel());
    return false;
}

void UIFriendsInterface::OnOpen() {
    heard.To<&WindowBase::CloseAll>(Player::OnActiveChanged);
    heard.To<&WindowBase::CloseAll>(closeButton->OnClick);
    Init();
    heard.To<&UIFriendsInterface::Init>(SocialManager::OnFriendsLoaded);
}

void UIFriendsInterface::OnClose() { heard.Stop(); }

void UIFriendsInterface::Init() {
    // The answer to a login may come after the window has closed.
    if (!IsOpened()) return;
    facebookButtonMode->SetMode(int(SocialManager::facebookLoggedIn()));
    facebookButton->GetObject().SetActive(SocialManager::IsServiceOn());
    // Init runs several times while the window is open; without this, one click would call
    // LogInOrInvite once for each run.
    facebookButton->RemoveAllListeners();
    facebookButton->OnClick.Add<&UIFriendsInterface::LogInOrInvite>(this);

    // The list gets plain pointers; the records still belong to SocialManager.
    friendsList->Set(SocialManager::friends | std::views::transform(&Owned<SocialData>::Get), true);
    ShowNote();
    // It goes on when the window closes: those who were asked need not be asked again today.
    GUIManager::Instance()->StartRoutine(checkProfiles, CheckProfilesRoutine());
}

// The neighbour whom everybody has is no friend of the network's.
void UIFriendsInterface::ShowNote() {
    const auto isBot = [](const SocialData* person) { return SocialManager::IsBot(person->id()); };
    // all_of is also true of an empty list, so the note shows with no friends at all as well as
    // with the bot alone.
    note->GetObject().SetActive(std::ranges::all_of(SocialManager::friends, isBot));
    note->SetText(Language::Get(!SocialManager::IsServiceOn()       ? "friends_no_service"
                                : SocialManager::facebookLoggedIn() ? "friends_none"
                                                                    : "friends_logged_out"));
}

void UIFriendsInterface::LogInOrInvite() {
    // Logged out, a click only logs in, and the callback fills the window anew. Inviting takes
    // another click.
    if (!SocialManager::facebookLoggedIn()) return SocialManager::FacebookLogin({this, [this] { Init(); }});
    SocialManager::AppRequest();
    SocialManager::GetFriends();
}

// The check of their profiles

bool UIFriendsInterface::IsDue(const SocialData& person) const {
    // Stamped at 1000000 with a cooldown of 86400, he is due from 1086401 on; at 1086400 he isn't
    // yet.
    return person.lastLoadTime + ProfileLoadCooldown < Clocks::Time();
}

void UIFriendsInterface::RefreshIconOf(const SocialData* person) const {
    // Compared by address, so a null person, whose record is gone, matches no row.
    auto isHis = [person](const SocialData& shown) { return &shown == person; };
    if (auto* icon = dynamic_cast<FriendsIcon*>(friendsList->Find<SocialData>(isHis, false))) icon->RefreshStatus();
}

// Over a list of its own: a load replaces the records meanwhile.
Routine UIFriendsInterface::CheckProfilesRoutine() {
    const std::vector<Ref<SocialData>> people(SocialManager::friends.begin(), SocialManager::friends.end());
    // The next friend isn't asked before the answer about this one is in, so there is one request
    // at a time from this routine.
    for (const Ref<SocialData>& person : people) {
        RefreshIconOf(person);
        if (person && IsDue(*person)) {
            // The record may vanish or be marked during the wait, so both are looked at again
            // afterwards. An empty answer leaves the stamp alone, and he stays due for the next
            // check.
            const std::string answer = co_await ServerDataTransfer::ProfileAskURI(person->id());
            // A mark means that somebody waits for his whole profile.
            if (!answer.empty() && person && person->lastLoadTime != SocialData::Marked)
                person->lastLoadTime = Clocks::Time();
            RefreshIconOf(person);
        }
        // At most one friend is handled in a frame, even if nobody is due.
        co_await NextFrame();
    }
}
