#include "services/ads/AppLovinInterstitialsVostek.h"

#include "core/platform/GCF.h"
#include "engine/object/Fields.h"

FIELDS(AppLovinInterstitialsVostek)

void AppLovinInterstitialsVostek::Init() {
    AdMediation::OnInitialized.AddOnce<&AppLovinInterstitialsVostek::InitPlacement>(this);
    AdMediation::Start(data.companyID());
}

void AppLovinInterstitialsVostek::InitPlacement() {
    AdMediation::OnAd.AddOnce<&AppLovinInterstitialsVostek::OnAd>(this);
    EnqueueLoad();
}

void AppLovinInterstitialsVostek::LoadAd(float) {
    if (AdMediation* service = AdMediation::Current) service->Load(AdFormat::Interstitial, data.placementID);
}

bool AppLovinInterstitialsVostek::IsInterReady() const {
    return AdMediation::IsReadyNow(AdFormat::Interstitial, data.placementID);
}

void AppLovinInterstitialsVostek::ShowInter() {
    if (!IsInterReady()) return InterShown(false, AdMediation::UnknownNetwork);
    CountShow();
    AdMediation::Current->Show(AdFormat::Interstitial, data.placementID);
}

void AppLovinInterstitialsVostek::OnAd(AdMediation::Moment moment, const std::string& adUnit) {
    if (adUnit != data.placementID) return;
    switch (moment) {
    case AdMediation::Moment::Loaded:
        network = AdMediation::NetworkName(adUnit);
        InterLoaded(IsInterReady(), data);
        GCF::Collect();
        break;
    case AdMediation::Moment::DisplayFailed: InterShown(false, network); [[fallthrough]];
    case AdMediation::Moment::LoadFailed: RetryAfterFailure(); break;
    case AdMediation::Moment::Hidden:
        InterShown(true, network);
        LoadNext();
        break;
    default: break;
    }
}
