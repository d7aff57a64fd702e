#pragma once

#include "core/data/SoundId.h"
#include "engine/system/Strings.h"
#include "services/ads/AdMediation.h"
#include "ui/windows/StandInSheet.h"

namespace Engine {
class Bar;
class Text;
}

// The mediation service of a desktop: placeholders that contact nobody. A video pays its reward always; what nobody
// asks for, banners and full-page advertising, is played only beside the stand-in server.
class StandInAds : public StandInSheet, public AdMediation {
    OBJECT(StandInAds, StandInSheet)
public:
    static constexpr float VideoSeconds = 5;

    void OnWake() override;
    void OnFrame() override;

    // Before its end, a video earns nothing.
    void Close() override;

    bool NeedsKey() const override { return false; }
    std::string Version() const override { return "(stand-in)"; }
    void SetSdkKey(const std::string&) override {}
    void Initialize() override;
    bool IsInitialized() const override { return initialized; }
    bool IsTablet() const override { return false; }

    void Load(AdFormat format, const std::string& adUnit) override;
    bool IsReady(AdFormat format, const std::string& adUnit) const override;
    void Show(AdFormat format, const std::string& adUnit) override;
    std::optional<std::string> NetworkOf(const std::string&) const override { return "Placeholder"; }

    bool HasBanners() const override { return IsAdvertising(); }
    void SetBannerPlacement(const std::string&, std::string_view) override {}
    void CreateBanner(const std::string&) override {}
    void SetBannerColor(const std::string& adUnit, Color color) override;
    void ShowBanner(const std::string& adUnit) override;
    void HideBanner(const std::string& adUnit) override;

private:
    static bool IsAdvertising();
    Routine FinishLoad(std::string adUnit);

    Ref<SceneObject> video, card, banner;
    Ref<Bar> progress;
    Ref<Text> secondsLeft;
    SoundId openSound, closeSound;

    bool initialized = false;
    NameMap<bool> units;  // whether each is loaded, or still loading
    std::string shown;    // the unit that covers the game; empty for none
    float remaining = 0;
    int countedSeconds = 0;
};
