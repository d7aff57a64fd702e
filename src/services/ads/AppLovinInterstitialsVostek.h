/*
 * Fits the shared full-screen ad code to the interstitial interface: queries go to the base's
 * IsReady, and its news goes out through InterLoaded and InterShown.
 */
#pragma once

#include "services/ads/AppLovinFullScreen.h"
#include "services/ads/InterstitialsWrapper.h"

// Interstitials of the mediation service.
class AppLovinInterstitialsVostek : public AppLovinFullScreen<InterstitialsWrapper, AdFormat::Interstitial> {
    OBJECT(AppLovinInterstitialsVostek, InterstitialsWrapper)
public:
    bool IsInterReady() const override { return IsReady(); }
    bool IsInterLoading() const override { return !IsReady() && HasFailedLately(); }
    void ShowInter() override;

private:
    void TellLoaded() override { InterLoaded(IsReady(), data); }
    // InterstitialsVostek answers false by leaving its cooldown alone and loading again.
    void TellFailedShow() override { InterShown(false, network); }
    void OnShowing(AdMediation::Moment moment) override;
};
