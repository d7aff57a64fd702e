#include "online/profiles/Players.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/platform/GCF.h"
#include "engine/object/Fields.h"
#include "engine/scene/Templates.h"
#include "engine/system/Clock.h"
#include "engine/system/Device.h"
#include "online/legacy/PlayerNetworkUtilities.h"
#include "online/social/SocialManager.h"
#include "state/player/Player.h"
#include "ui/windows/GUIManager.h"
#include "windows/settings/UISettingsInterface.h"

FIELDS(Players, veilTemplate)

// Of a friend's profile: a server that stays silent would otherwise keep the player below the veil for minutes.
static constexpr double longestDownload = 25;

static void SayWhyNot(std::string_view key) {
    constexpr float seconds = 3.5f;
    Messages::Show(Language::Get(key), seconds);
}

void Players::OnWake() {
    instance = this;
    isLoading = false;
    playersToUnload.clear();
    Device::Current().KeepScreenAwake();
    OnLoadFailed.AddOnce<&Players::ShowLoadErrorMessage>(this);
}

Player* Players::ActiveOrLoading() { return visited ? visited.Get() : Player::Current(); }

void Players::LoadFriend(const SocialData& person) {
    if (isLoading || !instance) return;
    Player& own = *Player::Current();
    if (own.IsLoading() || !own.Save()) return SayWhyNot("visit_not_saved");

    GUIManager::CloseAllWindows();  // they show the farm that goes
    playersToUnload.push_back(ActiveOrLoading());
    Player& host = Player::Create();
    host.GetObject().SetName(person.name.empty() ? person.id() : person.name);
    host.SetGamingId(person.GamingId);
    host.SetProfileId(person.ProfileId);
    visited = &host;
    BeginLoad();
    // Once more before listeners tidy his farm: it went on by itself while the other was on its way. A lesson that has
    // begun meanwhile may forbid it. What it gave would then be saved during the visit, but not that it gave it.
    isKeptHome = false;
    Callback<bool&> saveAgain(&own, [&own](bool& loads) {
        loads = own.Save();
        isKeptHome = !loads;
    });
    instance->StartRoutine(
        WaitForLoad(PlayerNetworkUtilities::LoadWebProfile(host, person.id(), false, {}, saveAgain)));
}

void Players::ReturnHome(bool check) {
    if (!instance || (check && (isLoading || !visited))) return;
    GUIManager::CloseAllWindows();
    isSecondTry = false;
    GoHome();
}

void Players::GoHome() {
    Player& own = *Player::Current();
    own.Save();
    if (visited) playersToUnload.push_back(std::exchange(visited, nullptr));
    own.SetEnabled(true);
    BeginLoad();
    instance->StartRoutine(WaitForLoad(own.Load()));
}

void Players::BeginLoad() {
    isLoading = true;
    ShowVeil(true);
    Player::OnBeforeLoad.AddOnce<&Players::OnBeforeLoad>();
}

Routine Players::WaitForLoad(RoutineHandle load) {
    const double latest = Clock::Now() + longestDownload;
    auto isOver = [load, latest] {
        return !load || (Clock::Now() > latest && ActiveOrLoading()->LoadingPhase() == Player::LoadPhase::NotLoaded);
    };
    co_await Until(isOver);
    load.Stop();
    isLoading = false;
    Player& player = *ActiveOrLoading();
    if (player.Loaded()) {
        ShowVeil(false);
        co_return;
    }
    if (std::exchange(isKeptHome, false)) SayWhyNot("visit_not_saved");
    else if (player.GamingId() > 0) OnLoadFailed(player.GamingId());
    else if (!Player::IsCurrent(&player)) SayWhyNot("friend_missing");
    if (Player::IsCurrent(&player)) {
        OnLocalPlayerFailed();
        co_return;
    }
    std::erase(playersToUnload, Player::Current());
    isSecondTry = false;
    GoHome();
}

// His stored farm stays as it is, but a third try would end like the second.
void Players::OnLocalPlayerFailed() {
    if (!std::exchange(isSecondTry, true)) return GoHome();
    ShowVeil(false);
    UISettingsInterface::TellOfFailedLoad();
}

void Players::OnBeforeLoad(Player& loading, bool) {
    if (&loading != ActiveOrLoading()) return;
    Player::OnBeforeLoad.Remove<&Players::OnBeforeLoad>();
    Unload();
}

void Players::Unload() {
    if (playersToUnload.empty()) return;
    for (Player* player : std::exchange(playersToUnload, {})) {
        if (!player) continue;
        player->SetEnabled(false);
        if (!Player::IsCurrent(player)) Destroy(&player->GetObject());
    }
    GCF::CollectLate();
}

void Players::ShowLoadErrorMessage(int gamingId) {
    if (!visited) return;  // the own farm has a message of its own
    if (SocialManager::IsBot(gamingId))
        return Messages::ShowDialog(Language::Get("Error"), nullptr, Language::Get("frienderror"),
                                    {Language::Get("ok")});
    Callback<int> answer(this, [gamingId](int button) {
        if (button == 0) SocialManager::PostFriendReminder(gamingId);
    });
    Messages::ShowDialog(Language::Get("Error"), answer, Language::Get("friend_missing"),
                         {Language::Get("friend_remind")});
}

void Players::ShowVeil(bool isShown) {
    if (!instance) return;
    Ref<SceneObject>& veil = instance->veil;
    if (!isShown) {
        if (veil) Destroy(veil.Get());
        veil = nullptr;
    } else if (!veil && instance->veilTemplate && GUIManager::Instance()) {
        veil = &Instantiate(*instance->veilTemplate, &GUIManager::Instance()->GetObject());
    }
}
