#include "services/ads/BannersVostek.h"

#include "core/platform/BundleManager.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Input.h"
#include "engine/ui/EventSystem.h"
#include "services/ads/BannersWrapper.h"
#include "services/ads/BundleDataAds.h"
#include "ui/windows/WindowBackground.h"
#include "ui/windows/WindowBase.h"

FIELDS(FilteredBannerSettings, disabled, showTime, cooldownTime)
FIELDS(BannersVostek, minLevel, disabled, showTime, cooldownTime, backgroundColor, filteredSettings)

void BannersVostek::OnWake() {
    if (instance) Destroy(this);
    else instance = this;
}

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
    WindowBase::OnOpening.Add<&BannersVostek::FollowWindow>(this);
}

bool BannersVostek::Disabled() {
    if (!instance) return true;
    const FilteredBannerSettings* row = AdFilter::Find(instance->filteredSettings);
    return row ? row->disabled : instance->disabled;
}

void BannersVostek::LoadAds() {
    if (!Disabled()) LoadMissing();
}

void BannersVostek::Loaded(bool isOK) {
    if (isOK) onReady();
    LoadAds();
}

void BannersVostek::FollowWindow(WindowBase& window) {
    if (isShown || !WindowBackground::Dims(window)) return;
    FreeRoom();
    ShowBanner();
}

void BannersVostek::ShowBanner() {
    const Player* player = Player::Current();
    if (Disabled() || !player || player->Level() < minLevel) return;
    nextShow = Clocks::Bounded(nextShow, cooldownTime + showTime);
    if (Clocks::Time() < nextShow) return;
    if (auto* source = BestReady<BannersWrapper>()) source->Show();
}

void BannersVostek::Shown(float height) {
    idling.Stop();
    isShown = hasRoom = true;
    nextShow = Clocks::Time() + cooldownTime + showTime;
    OnShown(height);
    Delay::CallIn({this, [this] { Hide(); }}, float(showTime));
}

void BannersVostek::Hide() {
    for (AdBase* source : Sources()) static_cast<BannersWrapper*>(source)->Hide();
    LoadAds();
}

void BannersVostek::Hidden() {
    isShown = false;
    if (hasRoom) StartRoutine(idling, FreeRoomOnceIdle());
}

Routine BannersVostek::FreeRoomOnceIdle() {
    constexpr float idleSeconds = 1.5f;
    for (float idle = 0; idle < idleSeconds; idle = Input::Touches().empty() ? idle + Clock::UnscaledDelta() : 0)
        co_await NextFrame();
    EventSystem::ExpectMove();
    FreeRoom();
}

void BannersVostek::FreeRoom() {
    idling.Stop();
    if (std::exchange(hasRoom, false)) OnHidden();
}
