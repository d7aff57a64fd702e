#include "services/ads/AdsVostek.h"

bool AdsVostek::RewardVideoReady(std::string_view) { return false; }
void AdsVostek::ShowRewardVideo(Callback<bool> onComplete, std::string_view) { onComplete(false); }
int AdsVostek::GetLeftCount(std::string_view) { return 0; }
