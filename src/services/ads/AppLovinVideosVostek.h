#pragma once

#include "services/ads/AdMediation.h"
#include "services/ads/VideoAdsWrapper.h"

// Rewarded videos of the mediation service.
class AppLovinVideosVostek : public VideoAdsWrapper {
    OBJECT(AppLovinVideosVostek, VideoAdsWrapper)
public:
    static constexpr std::string_view ProviderName = "AppLovin";
    std::string_view ProviderNameShort() const override { return "LOV"; }

    void LoadAd(float maxDelay) override;
    bool IsVideoReady() const override;
    bool IsVideoLoading() const override { return !IsVideoReady() && HasFailedLately(); }
    void ShowVideo() override;
    bool SelfTest() const override;

private:
    void Init() override;
    void InitPlacement();
    void OnAd(AdMediation::Moment moment, const std::string& adUnit);

    std::string network = AdMediation::UnknownNetwork;
};
