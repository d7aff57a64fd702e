/*
 * Fits the mediation port's banners to the interface that banner sources share, using the
 * placement's ID as the ad unit.
 */
#pragma once

#include "services/ads/BannersWrapper.h"

// Banners of the mediation service.
class AppLovinBanners : public BannersWrapper {
    OBJECT(AppLovinBanners, BannersWrapper)
public:
    static constexpr std::string_view ProviderName = "AppLovin";
    static constexpr Vector2 phoneSize{320, 50}, tabletSize{768, 90};
    std::string_view ProviderNameShort() const override { return "LOV"; }

    void LoadAd(float maxDelay) override;
    bool IsReady() const override;
    void Show() override;
    void Hide() override;
    Vector2 Size() const override;

private:
    void Init() override;
    // Runs on the port's OnInitialized, so not before Init has subscribed it.
    void InitPlacement();
};
