#pragma once

#include "engine/object/Event.h"
#include "engine/system/Math.h"

enum class AdFormat { Rewarded, Interstitial };

// The port to the service that fills ad units from several advertising networks. What it has to tell may come on any
// thread; listeners hear it on the main one.
class AdMediation {
public:
    enum class Moment { Loaded, LoadFailed, DisplayFailed, Displayed, Clicked, Hidden, RewardReceived };

    // Whoever implements the port puts itself here. Without one, no ad is ever ready.
    static inline Ref<AdMediation> Current;

    // After each initialisation, also of a service that was ready before.
    static inline Event<> OnInitialized;
    // Of a full-screen ad, with its unit.
    static inline Event<AdMediation::Moment, const std::string&> OnAd;
    static inline const std::string UnknownNetwork = "Unknown";

    // These three do without the service.
    static void Start(const std::string& key);
    static bool IsReadyNow(AdFormat format, const std::string& adUnit) {
        return Current && Current->IsReady(format, adUnit);
    }
    static std::string NetworkName(const std::string& adUnit);

    virtual bool NeedsKey() const = 0;
    virtual std::string Version() const = 0;
    // A secret.
    virtual void SetSdkKey(const std::string& key) = 0;
    virtual void Initialize() = 0;
    virtual bool IsInitialized() const = 0;
    virtual bool IsTablet() const = 0;

    // While one is loading, another request changes nothing.
    virtual void Load(AdFormat format, const std::string& adUnit) = 0;
    virtual bool IsReady(AdFormat format, const std::string& adUnit) const = 0;
    virtual void Show(AdFormat format, const std::string& adUnit) = 0;
    // Of the network that filled the unit; none when the service can't tell.
    virtual std::optional<std::string> NetworkOf(const std::string& adUnit) const = 0;

    // Whoever has none is asked for none, and the interface makes no room.
    virtual bool HasBanners() const { return true; }
    virtual void SetBannerPlacement(const std::string& adUnit, std::string_view name) = 0;
    // At the top centre, and hidden at first.
    virtual void CreateBanner(const std::string& adUnit) = 0;
    virtual void SetBannerColor(const std::string& adUnit, Color color) = 0;
    virtual void ShowBanner(const std::string& adUnit) = 0;
    virtual void HideBanner(const std::string& adUnit) = 0;

protected:
    ~AdMediation() = default;

    // From any thread.
    static void TellInitialized();
    static void Tell(Moment moment, std::string adUnit);
};
