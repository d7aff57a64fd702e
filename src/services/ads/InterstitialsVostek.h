#pragma once

#include "core/data/TypeSerialized.h"
#include "engine/system/Json.h"
#include "services/ads/AdManagerBase.h"
#include "services/ads/FilteredAdSettings.h"

class Player;
class WindowBase;

struct FilteredInterSettings : AdFilter {
    RECORD(FilteredInterSettings, AdFilter)

    bool disabled = false;
    int cooldownTime = 7200;
};

// Full-screen ads, which follow the closing of certain windows and keep a distance from each other. The first manager
// works, later ones leave.
class InterstitialsVostek : public AdManagerBase {
    OBJECT(InterstitialsVostek, AdManagerBase)
public:
    // Whether it was shown, the class of the window that it followed, and the network.
    static inline Event<bool, const std::string&, const std::string&> OnInterShown;
    static inline Event<> OnInterReady;

    // Whether the player may see one now, loaded or not.
    static bool IsInterstitialAdReady();
    static void ShowInterstitial(std::string_view window);

    // For this player. What is set outweighs all rows, and is saved.
    static bool Disabled();
    static void SetDisabled(bool value) { forceEnabled = !value; }

    void OnWake() override;
    void OnStart() override;

private:
    void OnWindowClosed(WindowBase& window);
    void Loaded(bool isOK);
    void Shown(bool isOK, const std::string& network);
    void BoundNextShow();
    void LoadAds() override { LoadMissing(); }

    static JsonValue Save(Player& player);
    void Load(const Player& player, const JsonObject& saved);

    static inline Ref<InterstitialsVostek> instance;
    static inline int64_t nextShow = 0;
    static inline bool forceEnabled = false;
    static inline std::string lastWindow;

    // Exactly these classes.
    std::vector<TypeSerialized> trackedWindows;
    int minLevel = 0;
    bool disabled = false;
    int cooldownTime = 7200;
    int initialCooldown = 1800;  // of a new player
    int onLoadCooldown = 180;    // of one who comes back after his time
    std::vector<FilteredInterSettings> filteredSettings;
};
