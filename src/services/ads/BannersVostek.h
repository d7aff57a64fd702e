#pragma once

#include "engine/system/Math.h"
#include "services/ads/AdManagerBase.h"
#include "services/ads/FilteredAdSettings.h"

struct FilteredBannerSettings : AdFilter {
    RECORD(FilteredBannerSettings, AdFilter)

    bool disabled = false;
    int showTime = 120, cooldownTime = 10;
};

// A banner at the top of the screen, which comes and goes in a rhythm. The first manager works, later ones leave. The
// interface moves with it, so a tap of that moment is dropped.
class BannersVostek : public AdManagerBase {
    OBJECT(BannersVostek, AdManagerBase)
public:
    // With the banner's height in pixels; see UIBannerSpace.
    static inline Event<float> OnShown;
    static inline Event<> OnHidden, onReady;

    // For what the banner leaves free.
    static Color BackgroundColor() { return instance ? instance->backgroundColor : Color(); }
    // For this player.
    static bool Disabled();

    void OnWake() override;
    void OnStart() override;

private:
    void LoadAds() override;
    void Loaded(bool isOK);
    void ShowBanner();
    void ShowBannerLater();
    void Shown(float height);
    void Hide();
    void Hidden();

    static inline Ref<BannersVostek> instance;

    int minLevel = 0;
    bool disabled = false;
    int showTime = 120, cooldownTime = 10;
    Color backgroundColor;
    std::vector<FilteredBannerSettings> filteredSettings;

    int64_t nextShow = 0;
};
