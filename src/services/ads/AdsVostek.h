#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Event.h"

// Rewarded videos, asked for under a tag of the feature's choice. The game has no source of videos, so none is offered.
class AdsVostek {
public:
    class Source : public Object {
    public:
        virtual bool IsReady(std::string_view tag) const = 0;
        virtual int LeftCount(std::string_view tag) const = 0;
        virtual void Show(std::string_view tag, Callback<bool> onComplete) = 0;
    };
    static void SetSource(Source* value) { source = value; }

    static inline Event<> OnVideoReady;

    static bool RewardVideoReady(std::string_view tag);
    // The reward is granted only when the answer is true. It may come at once. Limits aren't checked here: callers
    // ask RewardVideoReady first.
    static void ShowRewardVideo(Callback<bool> onComplete, std::string_view actionID);
    static int GetLeftCount(std::string_view adTag);

private:
    static inline Ref<Source> source;
};
