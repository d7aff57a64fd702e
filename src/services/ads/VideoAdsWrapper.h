#pragma once

#include "services/ads/AdBase.h"

// A source of rewarded videos.
class VideoAdsWrapper : public AdBase {
    OBJECT(VideoAdsWrapper, AdBase)
public:
    static constexpr std::string_view ProviderName = "Abstract";

    // After each load: whether a video is ready.
    Callback<bool, const AdPlacementData&> VideoLoaded;
    // Whether the reward was earned, and the network. A video that was watched may report its closing as well.
    Callback<bool, const std::string&> VideoShown;
    // The reason and the network.
    Callback<const std::string&, const std::string&> VideoError;

    virtual bool IsVideoReady() const = 0;
    virtual bool IsVideoLoading() const { return false; }
    virtual void ShowVideo() { CountShow(); }
    virtual bool SelfTest() const;

    bool IsAdReady() const final { return IsVideoReady(); }
    bool IsAdLoading() const final { return IsVideoLoading(); }
};
