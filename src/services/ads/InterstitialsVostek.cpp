/*
 * Shows an interstitial after a tracked window closes, if level, place, settings and cooldown
 * allow it. OnWindowClosed queues the show, ShowInterstitial picks a source, and the source's
 * answer arrives in Shown, which starts the cooldown, tells the listeners and loads again. The
 * next allowed time is static and is saved with the player.
 */
#include "services/ads/InterstitialsVostek.h"

#include "camera/QueueConditionRestrictions.h"
#include "core/platform/BundleManager.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "services/ads/BundleDataAds.h"
#include "services/ads/InterstitialsWrapper.h"
#include "state/player/PlayerData.h"
#include "ui/windows/WindowBase.h"
#include "world/map/QueueConditionMap.h"

FIELDS(FilteredInterSettings, disabled, cooldownTime)
FIELDS(InterstitialsVostek, trackedWindows, minLevel, disabled, cooldownTime, initialCooldown, onLoadCooldown,
       filteredSettings)

void InterstitialsVostek::OnWake() {
    if (instance) Destroy(this);
    else instance = this;
}

void InterstitialsVostek::OnStart() {
    if (instance != this) return;
    // Subscribed before the placements are looked at, so the saved time and the forced state
    // survive in a bundle without interstitials too.
    PlayerData::SerializationSubscribe(
        "interad", this, &Save, [this](Player& player, const JsonValue& saved) { Load(player, saved.AsObject()); },
        {.SavedWhileVisiting = true});

    const BundleDataAds* ads = ExBundleDataAds::Ads(BundleManager::CurrentBundle());
    if (!ads || ads->InterstitialAdPlacements.empty()) return;
    for (const InterAdPlacementData& placement : ads->InterstitialAdPlacements) {
        auto* source = AddSource<InterstitialsWrapper>(placement);
        if (!source) continue;
        source->InterLoaded = {this, [this](bool isOK, const AdPlacementData&) { Loaded(isOK); }};
        source->InterShown = {this, [this](bool isOK, const std::string& network) { Shown(isOK, network); }};
        source->Init(placement);
    }
    WindowBase::OnClosed.Add<&InterstitialsVostek::OnWindowClosed>(this);
    // After the clock is set back, the old nextShow would lie too far ahead.
    Clocks::OnSetBack.Add<&InterstitialsVostek::BoundNextShow>(this);
    LoadAds();
}

// Without a manager this says false, unlike the banners' version, so IsInterstitialAdReady tests
// the instance itself.
bool InterstitialsVostek::Disabled() {
    if (forceEnabled || !instance) return false;
    const FilteredInterSettings* row = AdFilter::Find(instance->filteredSettings);
    return row ? row->disabled : instance->disabled;
}

bool InterstitialsVostek::IsInterstitialAdReady() {
    const Player* player = Player::Current();
    return instance && player && Player::IsAtHome() && player->Level() >= instance->minLevel && !Disabled() &&
           Clocks::Time() >= nextShow;
}

void InterstitialsVostek::OnWindowClosed(WindowBase& window) {
    const TypeInfo& type = window.DynamicType();
    if (!IsInterstitialAdReady() || !std::ranges::count(trackedWindows, &type, &TypeSerialized::Type)) return;
    // The callback keeps a copy of the name, since the window may be gone when the queue gets to
    // it.
    Delay::CallInQueue(
        Callback<>([name = std::string(type.name)] { ShowInterstitial(name); }),
        // The shop also closes for what is dragged out of it, which would be paid for unseen.
        Delay::Conditions{std::make_shared<QueueConditionRestrictions>(), std::make_shared<QueueConditionMap>()});
}

// Level, place and cooldown aren't tested here; OnWindowClosed does so before it queues the call.
void InterstitialsVostek::ShowInterstitial(std::string_view window) {
    if (!instance || instance->Sources().empty()) return;
    // Set before ShowInter, because the source's answer leads to Shown, which reports this name.
    lastWindow = window;
    if (auto* source = instance->BestReady<InterstitialsWrapper>()) source->ShowInter();
}

void InterstitialsVostek::Loaded(bool isOK) {
    if (isOK) OnInterReady();
    LoadAds();
}

void InterstitialsVostek::Shown(bool isOK, const std::string& network) {
    // Only a successful show starts the cooldown. After a failure the next tracked window may try
    // again at once.
    if (isOK) nextShow = Clocks::Time() + cooldownTime;
    // The network is captured by value, because the reference may not outlive the source's call.
    Delay::Call({this, [this, isOK, network] {
                     OnInterShown(isOK, lastWindow, network);
                     lastWindow.clear();
                     LoadAds();
                 }});
}

void InterstitialsVostek::BoundNextShow() {
    // nextShow may come from either time, so the larger one is the limit: 7200 with the defaults,
    // not 1800.
    nextShow = Clocks::Bounded(nextShow, std::max(cooldownTime, initialCooldown));
}

JsonValue InterstitialsVostek::Save(Player&) {
    JsonObject saved{{"next", nextShow}};
    // Written only when set, as Load asks just whether the entry exists and not for its value.
    if (forceEnabled) saved.Set("force", "1");
    return saved;
}

// Friends' profiles come here too.
void InterstitialsVostek::Load(const Player& player, const JsonObject& saved) {
    if (!Player::IsCurrent(&player)) return;
    const int64_t now = Clocks::Time();
    // Without a saved time the player counts as new: at 1000 with the defaults, the first ad may
    // come at 2800.
    nextShow = saved.GetWithin("next", now + initialCooldown, 0, Clocks::LastSecond);
    BoundNextShow();
    forceEnabled = saved.Has("force");
    // A saved time of 500, loaded at 1000, has passed and becomes 1180, so no ad greets a
    // returning player. A later time stays as it is.
    if (now >= nextShow) nextShow = now + onLoadCooldown;
}
