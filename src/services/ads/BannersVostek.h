#pragma once

#include "engine/system/Math.h"
#include "services/ads/AdManagerBase.h"
#include "services/ads/FilteredAdSettings.h"

class WindowBase;

struct FilteredBannerSettings : AdFilter {
    RECORD(FilteredBannerSettings, AdFilter)

    bool disabled = false;
    int showTime = 120, cooldownTime = 10;
};

// A banner at the top of the screen, which comes in a rhythm. The first manager works, later ones leave.
//
// The interface makes room for it, and would do so under the player's finger. So a banner waits for the next window
// that dims what is behind it, and the room that one has left goes with such a window, or once the fingers rest.
class BannersVostek : public AdManagerBase {
    OBJECT(BannersVostek, AdManagerBase)
public:
    // With the banner's height in pixels; see UIBannerSpace.
    static inline Event<float> OnShown;
    // Its room isn't needed any more.
    static inline Event<> OnHidden;
    static inline Event<> onReady;

    // For what the banner leaves free.
    static Color BackgroundColor() { return instance ? instance->backgroundColor : Color(); }
    // For this player.
    static bool Disabled();

    void OnWake() override;
    void OnStart() override;

private:
    void LoadAds() override;
    void Loaded(bool isOK);
    void FollowWindow(WindowBase& window);
    void ShowBanner();
    void Shown(float height);
    void Hide();
    void Hidden();
    Routine FreeRoomOnceIdle();
    void FreeRoom();

    static inline Ref<BannersVostek> instance;

    int minLevel = 0;
    bool disabled = false;
    int showTime = 120, cooldownTime = 10;
    Color backgroundColor;
    std::vector<FilteredBannerSettings> filteredSettings;

    int64_t nextShow = 0;
    bool isShown = false, hasRoom = false;
    RoutineHandle idling;
};
