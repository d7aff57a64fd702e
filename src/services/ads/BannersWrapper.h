/*
 * The interface between the banner manager and one source: the manager calls Show and Hide, and
 * the source answers through the three callbacks.
 */
#pragma once

#include "services/ads/AdBase.h"

// A source of banners.
class BannersWrapper : public AdBase {
    OBJECT(BannersWrapper, AdBase)
public:
    static constexpr std::string_view ProviderName = "Abstract";

    Callback<bool, const AdPlacementData&> BannerLoaded;
    Callback<float> BannerShown;  // its height
    Callback<> BannerHidden;

    virtual bool IsReady() const = 0;
    virtual bool IsLoading() const { return false; }
    // An override replaces this count unless it calls this version too.
    virtual void Show() { CountShow(); }
    virtual void Hide() = 0;
    // In the service's units.
    virtual Vector2 Size() const = 0;

    // Final, so that AdBase's general questions and the banner's own can't give different answers.
    bool IsAdReady() const final { return IsReady(); }
    bool IsAdLoading() const final { return IsLoading(); }
};
