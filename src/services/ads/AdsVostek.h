#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Event.h"

// Rewarded videos, asked for under a tag of the feature's choice. There is no source of videos, so none is offered.
class AdsVostek {
public:
    static inline Event<> OnVideoReady;

    static bool RewardVideoReady(std::string_view tag);
    // The reward is granted only when the answer is true. It may come at once.
    static void ShowRewardVideo(Callback<bool> onComplete, std::string_view actionID);
    static int GetLeftCount(std::string_view adTag);
};
