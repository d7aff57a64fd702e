#include "services/ads/AdsVostek.h"

bool AdsVostek::RewardVideoReady(std::string_view tag) { return source && source->IsReady(tag); }
int AdsVostek::GetLeftCount(std::string_view adTag) { return source ? source->LeftCount(adTag) : 0; }

void AdsVostek::ShowRewardVideo(Callback<bool> onComplete, std::string_view actionID) {
    if (source) source->Show(actionID, std::move(onComplete));
    else onComplete(false);
}
