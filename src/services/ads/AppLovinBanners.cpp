/*
 * Drives one banner of the mediation service. Init subscribes and starts the service,
 * InitPlacement creates the banner once that is initialised, and Show and Hide then only switch
 * it.
 */
#include "services/ads/AppLovinBanners.h"

#include "core/time/Delay.h"
#include "engine/object/Fields.h"
#include "services/ads/AdMediation.h"
#include "services/ads/BannersVostek.h"

FIELDS(AppLovinBanners)

void AppLovinBanners::Init() {
    // Subscribed before Start, whose answer might otherwise be missed.
    AdMediation::OnInitialized.AddOnce<&AppLovinBanners::InitPlacement>(this);
    AdMediation::Start(data.companyID());
}

void AppLovinBanners::InitPlacement() {
    AdMediation& service = *AdMediation::Current;
    service.SetBannerPlacement(data.placementID, data.placementID);
    service.CreateBanner(data.placementID);
    service.SetBannerColor(data.placementID, BannersVostek::BackgroundColor());
}

void AppLovinBanners::LoadAd(float) {
    if (AdMediation::Current && !AdMediation::Current->HasBanners()) return;
    // Requests no ad, since InitPlacement has created the banner; after a second it just reports
    // whether the service is ready.
    Delay::CallIn({this, [this] { BannerLoaded(IsReady(), data); }}, 1);
}

bool AppLovinBanners::IsReady() const {
    const AdMediation* service = AdMediation::Current;
    return service && service->IsInitialized() && service->HasBanners();
}

// Needs a service, so callers must have seen IsReady first.
void AppLovinBanners::Show() {
    CountShow();
    AdMediation::Current->ShowBanner(data.placementID);
    // Reports the fixed height for the device, 90 on tablets and 50 on phones.
    BannerShown(Size().y);
}

void AppLovinBanners::Hide() {
    if (AdMediation* service = AdMediation::Current) service->HideBanner(data.placementID);
    BannerHidden();
}

Vector2 AppLovinBanners::Size() const {
    return AdMediation::Current && AdMediation::Current->IsTablet() ? tabletSize : phoneSize;
}
