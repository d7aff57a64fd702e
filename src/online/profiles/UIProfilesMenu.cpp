#include "online/profiles/UIProfilesMenu.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/object/Task.h"
#include "engine/system/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/legacy/ProfilePreview.h"
#include "online/profiles/Players.h"
#include "online/profiles/UILibraryPage.h"
#include "online/profiles/UIProfilesMenuPage.h"
#include "online/profiles/UISocialBtn.h"
#include "online/remote/Remote.h"
#include "online/remote/RemoteAPI.h"
#include "online/remote/RemoteData.h"
#include "online/social/SocialManager.h"
#include "state/player/Player.h"
#include "ui/lists/GUIList.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/dialogs/UIDialog.h"

FIELDS(UIProfilesMenu::WrapperIcon, wrapperName, icon)
FIELDS(UIProfilesMenu, closeButton, pages, wrapperIcons, note)

namespace {

constexpr float refusedSeconds = 3.5f;

// What arrives from now on, a payment for one, must not go down with the farm that he leaves: whoever gives something
// waits until it can be saved, or gives it again to the farm that comes.
std::string BlockSaves(bool& allowed) {
    allowed = false;
    return "ProfileOperation";
}

// The device forgets the farm that he leaves, so the server gets it as it is now. One that didn't load must not become
// its newest save there. Gives the text that says why not; none when it is there.
Task<std::string_view> UploadFarm() {
    if (!Player::Current()->Loaded()) co_return "";
    if (!Player::Current()->Save()) co_return "visit_not_saved";
    Player::CanSave.AddOnce<&BlockSaves>();
    const int upload = co_await RemoteData::Current()->Save(true);
    co_return upload < 1 ? "profiles_unreachable" : "";
}

using Operation = std::function<Task<std::string_view>()>;  // its refusal, if any

Operation Leave(Task<bool> (*begin)()) {
    return [begin]() -> Task<std::string_view> {
        const std::string_view refusal = co_await UploadFarm();
        if (!refusal.empty()) co_return refusal;
        co_return co_await begin() ? "" : "profiles_unreachable";
    };
}

// What he chose is fetched first: where the server keeps few saves, that of the farm that he leaves may push it out.
Task<std::string_view> Switch(Profile profile, Save save) {
    std::string_view refusal = "profiles_unreachable";
    auto mayLeave = [&refusal]() -> Task<bool> {
        refusal = co_await UploadFarm();
        co_return refusal.empty();
    };
    if (co_await Remote::SwitchToProfile(profile, save, mayLeave)) co_return "";
    co_return refusal.empty() ? "Error" : refusal;
}

// The farm that he leaves takes no more touches: what he did there, or a visit begun from it, would meet the next one.
Task<> Run(Operation operation) {
    GUIManager::CloseAllWindows();
    Players::ShowVeil(true);
    Finally lift([] {
        Player::CanSave.Remove<&BlockSaves>();
        Players::ShowVeil(false);
    });
    const std::string_view refusal = co_await operation();
    if (!refusal.empty()) Messages::ShowKey(refusal, refusedSeconds);
    co_await When([] { return !Player::Current() || !Player::Current()->IsLoading(); });
}

UIDialog::Element Choice(UIDialog::Element (*add)(std::string, Callback<>, Item, bool), std::string_view key,
                         Operation operation) {
    return add(Language::Get(key), Callback<>([operation] { Run(operation); }), {}, false);
}

// His farm then stays on the device alone, and out of reach: it is neither uploaded nor copied.
bool HasFarmFailed() { return Player::Current()->HasFailedToLoad(); }

// His farm comes along, and what has arrived meanwhile with it.
Task<bool> GoOnInNewProfile() {
    Player::CanSave.Remove<&BlockSaves>();
    return Remote::CopyToNewProfile();
}

// Also while no service answers, when a sound farm makes no room: nothing could bring it back.
Task<std::string_view> LeaveFailedFarm() {
    Remote::BeginNewGame();
    co_return "";
}

void Ask(std::string_view question, UIDialog::Elements choices) {
    const Callback<> back = RemoteAPI::IsOn() ? Callback<>(&UIProfilesMenu::Show) : Callback<>();
    choices.insert(choices.begin(), UIDialog::AddTextLabel(Language::Get(question)));
    choices.push_back(UIDialog::AddButtonDefault(Language::Get("cancel"), back));
    UIDialog::Show(Language::Get("new_profile_title"), choices);
}

}

void UIProfilesMenu::Show() { GUIManager::OpenWindow<UIProfilesMenu>(); }

void UIProfilesMenu::CreateNewProfile() {
    if (instance && instance->profiles.size() >= MostProfiles) return Ask("new_profile_limit", {});
    if (HasFarmFailed())
        return Ask("new_profile_unloaded", {Choice(&UIDialog::AddButtonRed, "new_game", LeaveFailedFarm)});
    Ask("new_profile_ask", {Choice(&UIDialog::AddButtonRed, "new_game", Leave(&Remote::CreateNewProfile)),
                            Choice(&UIDialog::AddButtonBlue, "Continue", Leave(&GoOnInNewProfile))});
}

void UIProfilesMenu::SwitchToProfile(const Profile& profile, const Save& save) {
    Ask(HasFarmFailed() ? "profile_switch_unloaded" : "profile_switch",
        {Choice(&UIDialog::AddButtonRed, "switch_to_profile", [=] { return Switch(profile, save); })});
}

void UIProfilesMenu::DeleteProfile(const Profile& profile) {
    Callback<> confirmed([profile] {
        Remote::DeleteProfile(&profile);
        GUIManager::CloseWindow<UIProfilesMenu>();  // it would go on listing him
    });
    Ask(HasFarmFailed() ? "profile_del_unloaded" : "profile_del",
        {UIDialog::AddButtonRed(Language::Get("delete"), confirmed)});
}

// The window

void UIProfilesMenu::OnWake() {
    instance = this;
    Remote::OnProfilesJoined.AddOnce<&UIProfilesMenu::OnProfilesJoined>(this);
}

void UIProfilesMenu::OnProfilesJoined() {
    if (IsOpened()) LoadProfiles();
}

bool UIProfilesMenu::TryOpen() {
    const bool isAtHome = Player::IsAtHome() && !Players::IsLoading();
    if (isAtHome && !ProfilePreview::IsRunning()) return true;
    Messages::ShowKey(isAtHome ? "profiles_preview" : "profiles_visiting", refusedSeconds);
    return false;
}

void UIProfilesMenu::OnOpen() {
    if (!currentPage && !pages.empty()) currentPage = pages.front();
    // He comes for another farm, or a new one, and only one page has both.
    if (HasFarmFailed())
        for (UIProfilesMenuPage* page : pages)
            if (dynamic_cast<UILibraryPage*>(page)) currentPage = page;
    closeButton->OnClick.AddOnce<&WindowBase::CloseAll>(this);
    wrappers.clear();
    for (SocialWrapper* wrapper : SocialManager::SocialAvailable()) wrappers.push_back(wrapper);
    for (UIProfilesMenuPage* page : pages | std::views::reverse) page->Init(this);
    ShowCurrentPage();
    LoadProfiles();
}

void UIProfilesMenu::OnClose() {
    currentProfile.reset();
    closeButton->OnClick.Remove<&WindowBase::CloseAll>(this);
    profiles.clear();
    for (UIProfilesMenuPage* page : pages | std::views::reverse) page->DeInit();
}

Task<> UIProfilesMenu::LoadProfiles() {
    Ref<UIProfilesMenu> self = this;
    const int listing = ++listings;
    if (profiles.empty()) SetNote(RemoteAPI::IsOn() ? "profiles_loading" : "profiles_no_service");
    std::optional<std::vector<Profile>> listed =
        co_await Remote::GetProfiles(Remote::VostekProfileId(), Remote::VostekGameId(), true);
    if (!listed) Log::Info("Profiles load task: result null");
    if (!self || !IsOpened() || listing != listings) co_return;
    if (listed) profiles = std::move(*listed);  // else those that he sees stay
    if (RemoteAPI::IsOn()) SetNote(!profiles.empty() ? "" : listed ? "profiles_none" : "profiles_unreachable");
    ShowCurrentPage();
}

void UIProfilesMenu::SetNote(std::string_view key) {
    if (!note) return;
    note->GetObject().SetActive(!key.empty());
    if (!key.empty()) note->SetText(Language::Get(key));
}

// The pages

void UIProfilesMenu::OpenPage(UIProfilesMenuPage* page) {
    if (!page || !std::ranges::count(pages, page, &Ref<UIProfilesMenuPage>::Get)) return;
    currentPage = page;
    ShowCurrentPage();
}

void UIProfilesMenu::ShowCurrentPage() {
    for (UIProfilesMenuPage* page : pages | std::views::reverse)
        if (page != currentPage) page->GetObject().SetActive(false);
    if (!currentPage) return;
    currentPage->GetObject().SetActive(true);
    currentPage->ShowPage();
}

void UIProfilesMenu::ReDrawCurrentPage() {
    if (!GetObject().IsActiveInScene() || !currentPage) return;
    if (!currentPage->GetObject().IsActive()) ShowCurrentPage();
    currentPage->ReDrawPage();
}

Sprite* UIProfilesMenu::GetWrapperIcon(std::string_view wrapperName) const {
    auto found = std::ranges::find(wrapperIcons, wrapperName, &WrapperIcon::wrapperName);
    return found != wrapperIcons.end() ? found->icon.Get() : nullptr;
}

void UIProfilesMenu::FillSocialBtnList(GUIList& list) const {
    for (int i = 0; SocialWrapper * wrapper : wrappers)
        if (wrapper) list.GetItem<UISocialBtn>(i++)->Init(*wrapper, GetWrapperIcon(wrapper->GetObject().Name()));
}

const Profile* UIProfilesMenu::CurrentProfile() {
    const int wanted = Remote::VostekProfileId();
    if (!currentProfile || currentProfile->id != wanted) {
        auto found = std::ranges::find(profiles, wanted, &Profile::id);
        currentProfile = found != profiles.end() ? std::optional(*found) : std::nullopt;
    }
    return currentProfile ? &*currentProfile : nullptr;
}
