#include "online/profiles/Players.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/platform/GCF.h"
#include "engine/object/Fields.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Templates.h"
#include "engine/system/Clock.h"
#include "engine/system/Device.h"
#include "engine/system/Input.h"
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
    Messages::ShowKey(key, seconds);
}

void Players::OnWake() {
    instance = this;
    isLoading = false;
    playersToUnload.clear();
    Device::Current().KeepScreenAwake();
    OnLoadFailed.AddOnce<&Players::ShowLoadErrorMessage>(this);
    FrameLoop::OnInput.AddOnce<&Players::KeepBackKey>(this);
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
    instance->StartRoutine(instance->journey, Visit(&host, person.id()));
}

void Players::ReturnHome(bool check) {
    if (!instance || (check && (isLoading || !visited))) return;
    GUIManager::CloseAllWindows();
    instance->StartRoutine(instance->journey, ComeHome());
}

Routine Players::Visit(Ref<Player> host, std::string id) {
    // Once more before listeners tidy his farm: it went on by itself while the other was on its way. A lesson that has
    // begun meanwhile may forbid it. What it gave would then be saved during the visit, but not that it gave it.
    const auto isKeptHome = std::make_shared<bool>(false);
    const Callback<bool&> saveAgain(Player::Current(), [isKeptHome](bool& loads) {
        loads = Player::Current()->Save();
        *isKeptHome = !loads;
    });
    BeginLoad();
    co_await EndOfLoad(PlayerNetworkUtilities::LoadWebProfile(*host, id, false, {}, saveAgain));
    if (host->Loaded()) co_return ShowVeil(false);

    if (*isKeptHome) SayWhyNot("visit_not_saved");
    else if (host->GamingId() > 0) OnLoadFailed(host->GamingId());
    else SayWhyNot("friend_missing");
    std::erase(playersToUnload, Player::Current());
    co_await ComeHome();
}

Routine Players::ComeHome() {
    constexpr int tries = 2;  // a third would end like the second
    Player& own = *Player::Current();
    for (int i = 0; i < tries; ++i) {
        own.Save();
        if (visited) playersToUnload.push_back(std::exchange(visited, nullptr));
        own.SetEnabled(true);
        BeginLoad();
        co_await EndOfLoad(own.Load());
        if (own.Loaded()) co_return ShowVeil(false);
        if (own.GamingId() > 0) OnLoadFailed(own.GamingId());
    }
    // His stored farm stays as it is.
    ShowVeil(false);
    UISettingsInterface::TellOfFailedLoad();
}

void Players::BeginLoad() {
    isLoading = true;
    ShowVeil(true);
    Player::OnBeforeLoad.AddOnce<&Players::OnBeforeLoad>();
}

Routine Players::EndOfLoad(RoutineHandle load) {
    const double latest = Clock::Now() + longestDownload;
    auto isOver = [load, latest] {
        return !load || (Clock::Now() > latest && ActiveOrLoading()->LoadingPhase() == Player::LoadPhase::NotLoaded);
    };
    co_await Until(isOver);
    load.Stop();
    isLoading = false;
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

// It would ask below the veil whether to leave the game.
void Players::KeepBackKey() {
    if (veil) Input::TakeBack();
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
