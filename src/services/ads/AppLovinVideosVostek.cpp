/*
 * Shows a rewarded video and turns the service's moments into VideoShown and VideoError. SelfTest
 * checks the settings apart from any show.
 */
#include "services/ads/AppLovinVideosVostek.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(AppLovinVideosVostek)

void AppLovinVideosVostek::ShowVideo() {
    if (IsReady()) Show();
    else VideoShown(false, AdMediation::UnknownNetwork);
}

// Only two moments count: the reward gives VideoShown(true), the closing gives VideoShown(false)
// and an error. A receiver must bear true followed by false for one video.
void AppLovinVideosVostek::OnShowing(AdMediation::Moment moment) {
    const bool isEarned = moment == AdMediation::Moment::RewardReceived;
    if (!isEarned && moment != AdMediation::Moment::Hidden) return;
    VideoShown(isEarned, network);
    if (!isEarned) VideoError("no_answer", network);
    LoadNext();
}

bool AppLovinVideosVostek::SelfTest() const {
    const AdMediation* service = AdMediation::Current;
    std::string_view missing;
    // The null test comes first: a missing service fills the text, so the later branches never
    // touch the pointer.
    if (!service) missing = "data";
    else if (service->NeedsKey() && data.companyID().empty()) missing = "companyID";
    else if (data.placementID.empty()) missing = "placementID";
    if (missing.empty()) Log::Info(Format("{0} is ok v.{1}", ProviderName, service->Version()));
    else Log::Error(Format("empty {0} in {1}", missing, ProviderName));
    return missing.empty();
}
