/*
 * Connects the game to the offerwall, keeps its content loaded, and turns what was earned there
 * into gems. A connection leads to Init, which asks for the balance, requests the placements and
 * tells the player's level. Reports of earnings and of the balance both end in addItems, which
 * spends the amount at the service and grants it here. A failure, or a return from the background,
 * starts the connection again. The video runs on a timer of its own.
 */
#include "services/offerwall/TapjoyVostek.h"

#include "core/Messages.h"
#include "core/language/Language.h"
#include "core/platform/BundleManager.h"
#include "core/platform/GCF.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "services/offerwall/BundleDataTapJoy.h"
#include "services/offerwall/Offerwall.h"
#include "state/items/PlayerItems.h"

FIELDS(TapjoyVostek, minLevel, OfferWallPlacementName, VideoPlacementName, VideoCooldown)

static bool IsReady(const std::string& placement) {
    // An empty name stands for a placement that is switched off or not set up yet.
    return !placement.empty() && Offerwall::Current && Offerwall::Current->IsContentReady(placement);
}

// Also when the clock was set back meanwhile: nobody waits until it has caught up.
static bool HavePassed(int seconds, int64_t since) {
    const int64_t passed = Clocks::Time() - since;
    // The full number isn't enough: for 9 seconds, 9 gives false and 10 true.
    return passed < 0 || passed > seconds;
}

// The connection

void TapjoyVostek::OnWake() {
    // Set before the checks, so that ShowOffers can answer with its message even where the
    // offerwall isn't set up.
    instance = this;
    const Offerwall* service = Offerwall::Current;
    if (!service) return;
    const BundleDataTapJoy* settings = ExBundleDataTapJoy::TapJoy(BundleManager::CurrentBundle());
    if (service->NeedsKey() && (!settings || settings->SDKKey().empty()))
        return Log::Error("The key of the offerwall is not set");
    if (!settings) return;

    Offerwall::OnConnected.Add<&TapjoyVostek::Init>(this);
    Offerwall::OnConnectFailed.Add<&TapjoyVostek::ConnectAgain>(this);
    Offerwall::OnBalance.Add<&TapjoyVostek::OnCredit>(this);
    Offerwall::OnBalanceFailed.Add<&TapjoyVostek::ConnectAgain>(this);
    Offerwall::OnEarned.Add<&TapjoyVostek::OnCredit>(this);
    Player::OnLevelUp.Add<&TapjoyVostek::OnLevelUp>(this);

    // Until then, a return from the background doesn't connect.
    isSetUp = true;
    useOfferWall = settings->UseOfferWall;
    useVideo = settings->UseVideo;
    // After the listeners are in place, or a quick answer would be missed.
    Connect();
    if (useVideo) Clocks::OnTick.Add<&TapjoyVostek::TryLaunchVideo>(this);
}

// The key is a secret, and kept nowhere.
void TapjoyVostek::Connect() {
    const BundleDataTapJoy* settings = ExBundleDataTapJoy::TapJoy(BundleManager::CurrentBundle());
    if (settings && Offerwall::Current) Offerwall::Current->Connect(settings->SDKKey());
}

void TapjoyVostek::ConnectAgain() {
    // Lets Init run through again at the next connection, which also asks for the balance anew.
    isConnected = false;
    // Several failures within the second lead to a single attempt.
    if (!pendingConnect)
        pendingConnect = CallTimeout(
            [this] {
                // Cleared first, so that a failure of this attempt can set the next.
                pendingConnect = {};
                Connect();
            },
            1);
}

void TapjoyVostek::OnApplicationPause(bool paused) {
    if (!paused && isSetUp) ConnectAgain();
}

void TapjoyVostek::Init() {
    // It is reached from the connection's event and from OnLevelUp, and must do its work once for
    // each connection.
    if (isConnected) return;
    isConnected = true;
    Offerwall::Current->RequestBalance();
    video = useVideo ? VideoPlacementName : "";
    offers = useOfferWall ? OfferWallPlacementName : "";
    for (const std::string& placement : {video, offers})
        if (!placement.empty()) Offerwall::Current->RequestContent(placement);
    Clocks::OnTick.AddOnce<&TapjoyVostek::CheckPlacementsReady>(this);

    // The level can be told only when the player is loaded; until then it waits for his loading.
    const Player* player = Player::Current();
    if (player && player->LoadingPhase() >= Player::LoadPhase::AfterLoad) OnLevelUp();
    else Player::OnAfterLoaded.AddOnce<&TapjoyVostek::OnPlayerLoaded>(this);
}

void TapjoyVostek::OnPlayerLoaded(Player& player, bool) {
    // Another player may be loaded besides the current one; it goes on listening until the current
    // one comes.
    if (!Player::IsCurrent(&player)) return;
    Player::OnAfterLoaded.Remove<&TapjoyVostek::OnPlayerLoaded>(this);
    OnLevelUp();
}

void TapjoyVostek::OnLevelUp() {
    // There must be a current player here; Init makes sure of that before it calls.
    const int level = Player::Current()->Level();
    if (isConnected) {
        Offerwall::Current->SetUserLevel(level);
        OnOffersChanged();  // this may be the level from which they are offered
    } else if (level >= minLevel) {
        // Init may call back here, but it has set isConnected by then, so the first branch is
        // taken and the two don't go round in circles.
        Init();
    }
}

// The offers

bool TapjoyVostek::OffersCached() {
    const Player* player = Player::Current();
    return instance && player && player->Level() >= instance->minLevel && IsReady(instance->offers);
}

void TapjoyVostek::ShowOffers() {
    // The name is empty before Init, and also where the build has no offerwall.
    if (!instance || instance->offers.empty()) return Messages::ShowKey("no_internet", 1);
    if (IsReady(instance->offers)) Offerwall::Current->ShowContent(instance->offers);
    // What was shown is used up, and what wasn't ready is requested again.
    instance->RefreshPlacements();
}

void TapjoyVostek::CheckPlacementsReady() {
    // Runs at each tick until all placements in use are ready at once, then stops listening and
    // tells of it.
    for (const std::string* placement : {&video, &offers})
        if (!placement->empty() && !IsReady(*placement)) return;
    GCF::Collect();
    Clocks::OnTick.Remove<&TapjoyVostek::CheckPlacementsReady>(this);
    OnOffersChanged();
}

void TapjoyVostek::RefreshPlacements() {
    constexpr int secondsBetween = 9;
    constexpr float retrySeconds = 5;
    // Requests are kept more than 9 seconds apart. After one at 100, a call at 103 sets the timer;
    // at 108 only 8 seconds have passed, so it is set again, and at 113 the request goes out.
    if (!HavePassed(secondsBetween, lastRefresh)) {
        if (!pendingRefresh)
            pendingRefresh = CallTimeout(
                [this] {
                    // Cleared before the call, which would otherwise take this timer for one that
                    // still waits and set no other.
                    pendingRefresh = {};
                    RefreshPlacements();
                },
                retrySeconds);
        return;
    }
    lastRefresh = Clocks::Time();
    for (const std::string* placement : {&video, &offers}) {
        if (placement->empty() || IsReady(*placement)) continue;
        Offerwall::Current->RequestContent(*placement);
        Clocks::OnTick.AddOnce<&TapjoyVostek::CheckPlacementsReady>(this);
    }
    OnOffersChanged();
}

// What was earned

void TapjoyVostek::OnCredit(const std::string&, int amount) {
    // A balance of 0 is the usual answer once all is spent, and needs no grant. The work is put
    // off through Delay instead of being done within the event.
    if (amount > 0) Delay::Call({this, [this, amount] { addItems(amount); }});
}

void TapjoyVostek::AskForBalanceLater() {
    constexpr float balanceSeconds = 5;
    Delay::CallIn({this,
                   [] {
                       if (Offerwall* service = Offerwall::Current) service->RequestBalance();
                   }},
                  balanceSeconds);
}

// The service reports one credit as earned and then as the balance, until it is spent. What isn't granted now stays
// there, and is asked for again.
void TapjoyVostek::addItems(int amount) {
    constexpr int secondsBetween = 2;
    Player* player = Player::Current();
    // Nothing is spent or granted without a player who may be saved. The pause keeps one credit
    // from counting twice: 5 earned are granted, and a balance of 5 that was reported before the
    // spending comes too soon. It is dropped, and the balance asked for in 5 seconds no longer has
    // them.
    if (!player || !player->MaySave() || !HavePassed(secondsBetween, lastTimeAdd)) return AskForBalanceLater();
    lastTimeAdd = Clocks::Time();
    Offerwall::Current->Spend(amount);

    const Item gems(Item::GemID(), amount);
    // The effects of the gain are collected between Begin and End, and played by showGain when the
    // dialog is answered. The gems themselves are the player's at once.
    PlayerItems::EffectDelayBegin();
    PlayerItems::Current()->AddItem(gems, &GetObject(), ProcessMethod::NoCheck);
    auto showGain = [stack = PlayerItems::EffectDelayEnd()](int) { PlayerItems::EffectDelayExecute(stack); };
    player->Save();  // the service no longer has them
    Messages::ShowDialogQueued(Language::Get("gift_default_title"), Callback<int>(showGain), Language::Get("gift_text"),
                               ToLabeledIcons(ItemList{gems}), {Language::Get("collect")});
    GCF::Collect();
}

// The timed video

void TapjoyVostek::TryLaunchVideo() {
    constexpr float retrySeconds = 30;
    // Runs down at each tick. At zero the video is shown if it is ready, otherwise the next look
    // is 30 seconds later.
    timer -= Clock::Delta();
    if (timer > 0) return;
    if (IsReady(video)) ShowVideo();
    else timer = retrySeconds;
}

void TapjoyVostek::ShowVideo() {
    // Set before the level is checked, so a player who is still below it waits a whole cooldown
    // too, instead of being tried at each tick.
    timer = float(VideoCooldown);
    const Player* player = Player::Current();
    if (player && player->Level() > minLevel && IsReady(video)) Offerwall::Current->ShowContent(video);
}
