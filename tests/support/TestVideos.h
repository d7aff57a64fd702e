#pragma once

#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Templates.h"
#include "engine/system/DataFiles.h"
#include "services/ads/AdMediation.h"
#include "services/ads/AdsVostek.h"
#include "state/player/Player.h"

// The source of rewarded videos for as long as it lives, behind the game's own manager. Where the scene has none, it
// makes one that offers that many. A video plays until the test ends it.
class TestVideos : public Object, public AdMediation {
public:
    explicit TestVideos(int count) : left(count) {
        Current = this;
        if (Player::Current()) Begin();
    }

    void Load() {
        Begin();
        loaded = true;
        Tell(Moment::Loaded, unit);
    }
    // Empty while none plays.
    const std::string& PlayingTag() const { return AdsVostek::LastAction(); }
    void End(bool watched) {
        left -= watched;
        if (watched) Tell(Moment::RewardReceived, unit);
        Tell(Moment::Hidden, unit);
        FrameLoop::Run(1.0 / 60);
    }

private:
    // In the player's scene, so not before that is there.
    void Begin() {
        if (std::exchange(hasBegun, true)) return;
        if (!Scenes::Find<AdsVostek>()) {
            DataFiles::Put("templates/TestVideos.json",
                           Format(R"({ "adsVostek": { "poolSizeExp": {0}, "cooldownTimeExp": 100000000 } })", left));
            Templates::Instantiate("TestVideos");
            FrameLoop::Run(1.0 / 60);
        }
        TellInitialized();
    }

    bool NeedsKey() const override { return false; }
    std::string Version() const override { return "test"; }
    void SetSdkKey(const std::string&) override {}
    void Initialize() override { TellInitialized(); }
    bool IsInitialized() const override { return true; }
    bool IsTablet() const override { return false; }

    void Load(AdFormat format, const std::string& adUnit) override {
        if (format == AdFormat::Rewarded) unit = adUnit;
    }
    bool IsReady(AdFormat format, const std::string&) const override {
        return format == AdFormat::Rewarded && loaded && left > 0;
    }
    void Show(AdFormat, const std::string& adUnit) override { unit = adUnit; }
    std::optional<std::string> NetworkOf(const std::string&) const override { return "Test"; }

    void SetBannerPlacement(const std::string&, std::string_view) override {}
    void CreateBanner(const std::string&) override {}
    void SetBannerColor(const std::string&, Color) override {}
    void ShowBanner(const std::string&) override {}
    void HideBanner(const std::string&) override {}

    int left;
    bool hasBegun = false, loaded = false;
    std::string unit = "test_video";
};
