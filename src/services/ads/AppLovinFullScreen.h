#pragma once

#include "core/platform/GCF.h"
#include "services/ads/AdMediation.h"

// What the mediation service's sources of full-screen ads have in common, over the wrapper of either kind.
template <class Wrapper, AdFormat Format> class AppLovinFullScreen : public Wrapper {
public:
    static constexpr std::string_view ProviderName = "AppLovin";
    std::string_view ProviderNameShort() const override { return "LOV"; }

    void LoadAd(float) override {
        if (AdMediation* service = AdMediation::Current) service->Load(Format, this->data.placementID);
    }

protected:
    bool IsReady() const { return AdMediation::IsReadyNow(Format, this->data.placementID); }
    void Show() {
        this->CountShow();
        AdMediation::Current->Show(Format, this->data.placementID);
    }

    // The wrapper's own events, by the names that it has for them.
    virtual void TellLoaded() = 0;
    virtual void TellFailedShow() = 0;
    // All that happens to an ad that is shown.
    virtual void OnShowing(AdMediation::Moment moment) = 0;

    std::string network = AdMediation::UnknownNetwork;

private:
    void Init() override {
        AdMediation::OnInitialized.AddOnce<&AppLovinFullScreen::InitPlacement>(this);
        AdMediation::Start(this->data.companyID());
    }

    void InitPlacement() {
        AdMediation::OnAd.AddOnce<&AppLovinFullScreen::OnAd>(this);
        this->EnqueueLoad();
    }

    void OnAd(AdMediation::Moment moment, const std::string& adUnit) {
        if (adUnit != this->data.placementID) return;
        switch (moment) {
        case AdMediation::Moment::Loaded:
            network = AdMediation::NetworkName(adUnit);
            TellLoaded();
            GCF::Collect();
            break;
        // Nothing else would tell whoever waits for the ad.
        case AdMediation::Moment::DisplayFailed: TellFailedShow(); [[fallthrough]];
        case AdMediation::Moment::LoadFailed: this->RetryAfterFailure(); break;
        default: OnShowing(moment);
        }
    }
};
