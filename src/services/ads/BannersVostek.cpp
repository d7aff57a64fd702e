/*
 * Runs the banner rhythm over all banner sources of the current bundle. A loaded source leads to
 * ShowBanner, the source's answer to Shown, a timer to Hide, and the source's second answer to
 * Hidden, which plans the next round. All these paths share nextShow, before which no banner is
 * asked for.
 */
#include "services/ads/BannersVostek.h"

#include "core/platform/BundleManager.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/ui/EventSystem.h"
#include "services/ads/BannersWrapper.h"
#include "services/ads/BundleDataAds.h"

FIELDS(FilteredBannerSettings, disabled, showTime, cooldownTime)
FIELDS(BannersVostek, minLevel, disabled, showTime, cooldownTime, backgroundColor, filteredSettings)

void BannersVostek::OnWake() {
    if (instance) Destroy(this);
    else instance = this;
}

// The callbacks are set before Init, so an answer given during Init isn't lost. Loading starts
// once all sources exist.
void BannersVostek::OnStart() {
    const BundleDataAds* ads = ExBundleDataAds::Ads(BundleManager::CurrentBundle());
    if (instance != this || !ads || ads->BannerAdPlacements.empty()) return;
    for (const BannerAdPlacementData& placement : ads->BannerAdPlacements) {
        auto* source = AddSource<BannersWrapper>(placement);
        if (!source) continue;
        source->BannerLoaded = {this, [this](bool isOK, const AdPlacementData&) { Loaded(isOK); }};
        source->BannerShown = {this, [this](float height) { Shown(height); }};
        source->BannerHidden = {this, [this] { Hidden(); }};
        source->Init(placement);
    }
    LoadAds();
    Player::OnAfterLoaded.Add<&BannersVostek::ShowBanner>(this);
    Player::OnLevelUp.Add<&BannersVostek::ShowBanner>(this);
}

// The first row that applies replaces the general flag in both directions: with disabled = false
// it allows banners even where the manager's own flag forbids them.
bool BannersVostek::Disabled() {
    if (!instance) return true;
    const FilteredBannerSettings* row = AdFilter::Find(instance->filteredSettings);
    return row ? row->disabled : instance->disabled;
}

void BannersVostek::LoadAds() {
    if (Sources().empty() || Disabled()) return;
    if (!LoadMissing()) ShowBanner();
}

void BannersVostek::ShowBanner() {
    const Player* player = Player::Current();
    // The level is tested at each call, so a player below minLevel gets his first banner through
    // OnLevelUp.
    if (Sources().empty() || Disabled() || !player || player->Level() < minLevel) return;
    if (Clocks::Time() < nextShow) return ShowBannerLater();
    if (auto* source = BestReady<BannersWrapper>()) source->Show();
}

void BannersVostek::ShowBannerLater() {
    // The bound is one whole round, 130 with the default times, which is as far ahead as Shown
    // sets nextShow.
    nextShow = Clocks::Bounded(nextShow, cooldownTime + showTime);
    // A moment that has already passed would give zero or less, so the wait is at least 1.
    const int wait = int(std::max<int64_t>(nextShow - Clocks::Time(), 1));
    Delay::CallInQueueLate({this, [this] { ShowBanner(); }}, this, wait);
}

void BannersVostek::Loaded(bool isOK) {
    if (isOK) onReady();
    LoadAds();
    ShowBanner();
}

void BannersVostek::Shown(float height) {
    // With the defaults, a banner shown at 1000 sets nextShow to 1130. It is hidden at 1120, and
    // Hidden then waits the 10 that are left.
    nextShow = Clocks::Time() + cooldownTime + showTime;
    EventSystem::ExpectMove();
    OnShown(height);
    Delay::CallIn({this, [this] { Hide(); }}, float(showTime));
}

void BannersVostek::Hide() {
    // Nobody remembers which source is showing, so all are told to hide. The cast holds because
    // OnStart adds only BannersWrapper sources.
    for (AdBase* source : Sources()) static_cast<BannersWrapper*>(source)->Hide();
    LoadAds();
}

void BannersVostek::Hidden() {
    EventSystem::ExpectMove();
    OnHidden();
    ShowBannerLater();
}
