#pragma once

#include "services/ads/AdBase.h"

// A source of full-screen ads without a reward.
class InterstitialsWrapper : public AdBase {
    OBJECT(InterstitialsWrapper, AdBase)
public:
    static constexpr std::string_view ProviderName = "Abstract";

    Callback<bool, const AdPlacementData&> InterLoaded;
    // Once for each show, with the network.
    Callback<bool, const std::string&> InterShown;

    virtual bool IsInterReady() const = 0;
    virtual bool IsInterLoading() const { return false; }
    virtual void ShowInter() { CountShow(); }

    bool IsAdReady() const final { return IsInterReady(); }
    bool IsAdLoading() const final { return IsInterLoading(); }
};
