#pragma once

#include "services/ads/AdMediation.h"
#include "services/ads/InterstitialsWrapper.h"

// Interstitials of the mediation service.
class AppLovinInterstitialsVostek : public InterstitialsWrapper {
    OBJECT(AppLovinInterstitialsVostek, InterstitialsWrapper)
public:
    static constexpr std::string_view ProviderName = "AppLovin";
    std::string_view ProviderNameShort() const override { return "LOV"; }

    void LoadAd(float maxDelay) override;
    bool IsInterReady() const override;
    bool IsInterLoading() const override { return !IsInterReady() && HasFailedLately(); }
    void ShowInter() override;

private:
    void Init() override;
    void InitPlacement();
    void OnAd(AdMediation::Moment moment, const std::string& adUnit);

    std::string network = AdMediation::UnknownNetwork;
};
