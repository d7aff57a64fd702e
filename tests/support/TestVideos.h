#pragma once

#include "services/ads/AdsVostek.h"

// The source of rewarded videos for as long as it lives. A video plays until the test ends it.
class TestVideos : public AdsVostek::Source {
public:
    explicit TestVideos(int count) : left(count) { AdsVostek::SetSource(this); }

    void Load() {
        loaded = true;
        AdsVostek::OnVideoReady();
    }
    // Empty while none plays.
    const std::string& PlayingTag() const { return playingTag; }
    void End(bool watched) {
        left -= watched;
        playingTag.clear();
        std::exchange(onEnd, {})(watched);
    }

private:
    bool IsReady(std::string_view) const override { return loaded && left > 0; }
    int LeftCount(std::string_view) const override { return left; }
    void Show(std::string_view tag, Callback<bool> onComplete) override {
        playingTag = tag;
        onEnd = std::move(onComplete);
    }

    int left;
    bool loaded = false;
    std::string playingTag;
    Callback<bool> onEnd;
};
