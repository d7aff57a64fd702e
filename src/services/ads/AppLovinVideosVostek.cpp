#include "services/ads/AppLovinVideosVostek.h"

#include "core/platform/GCF.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(AppLovinVideosVostek)

void AppLovinVideosVostek::Init() {
    AdMediation::OnInitialized.AddOnce<&AppLovinVideosVostek::InitPlacement>(this);
    AdMediation::Start(data.companyID());
}

void AppLovinVideosVostek::InitPlacement() {
    AdMediation::OnAd.AddOnce<&AppLovinVideosVostek::OnAd>(this);
    EnqueueLoad();
}

void AppLovinVideosVostek::LoadAd(float) {
    if (AdMediation* service = AdMediation::Current) service->Load(AdFormat::Rewarded, data.placementID);
}

bool AppLovinVideosVostek::IsVideoReady() const {
    return AdMediation::IsReadyNow(AdFormat::Rewarded, data.placementID);
}

void AppLovinVideosVostek::ShowVideo() {
    if (!IsVideoReady()) return VideoShown(false, AdMediation::UnknownNetwork);
    CountShow();
    AdMediation::Current->Show(AdFormat::Rewarded, data.placementID);
}

void AppLovinVideosVostek::OnAd(AdMediation::Moment moment, const std::string& adUnit) {
    if (adUnit != data.placementID) return;
    switch (moment) {
    case AdMediation::Moment::Loaded:
        network = AdMediation::NetworkName(adUnit);
        VideoLoaded(IsVideoReady(), data);
        GCF::Collect();
        break;
    // Nothing else would tell whoever waits for the video.
    case AdMediation::Moment::DisplayFailed: VideoShown(false, network); [[fallthrough]];
    case AdMediation::Moment::LoadFailed: RetryAfterFailure(); break;
    case AdMediation::Moment::Hidden:
        VideoShown(false, network);
        VideoError("no_answer", network);
        LoadNext();
        break;
    case AdMediation::Moment::RewardReceived:
        VideoShown(true, network);
        LoadNext();
        break;
    case AdMediation::Moment::Displayed:
    case AdMediation::Moment::Clicked: break;
    }
}

bool AppLovinVideosVostek::SelfTest() const {
    const AdMediation* service = AdMediation::Current;
    std::string_view missing;
    if (!service) missing = "data";
    else if (service->NeedsKey() && data.companyID().empty()) missing = "companyID";
    else if (data.placementID.empty()) missing = "placementID";
    if (missing.empty()) Log::Info(Format("{0} is ok v.{1}", ProviderName, service->Version()));
    else Log::Error(Format("empty {0} in {1}", missing, ProviderName));
    return missing.empty();
}
