/*
 * Fits the shared full-screen ad code to the interface of rewarded videos: the base keeps the
 * loading state, and its news goes out through VideoLoaded and VideoShown.
 */
#pragma once

#include "services/ads/AppLovinFullScreen.h"
#include "services/ads/VideoAdsWrapper.h"

// Rewarded videos of the mediation service.
class AppLovinVideosVostek : public AppLovinFullScreen<VideoAdsWrapper, AdFormat::Rewarded> {
    OBJECT(AppLovinVideosVostek, VideoAdsWrapper)
public:
    bool IsVideoReady() const override { return IsReady(); }
    bool IsVideoLoading() const override { return !IsReady() && HasFailedLately(); }
    void ShowVideo() override;
    bool SelfTest() const override;

private:
    void TellLoaded() override { VideoLoaded(IsReady(), data); }
    // The same false that a closing without a reward gives, but without VideoError.
    void TellFailedShow() override { VideoShown(false, network); }
    void OnShowing(AdMediation::Moment moment) override;
};
