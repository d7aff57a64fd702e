#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class ParticleSystem;
class Text;
}
class OfferType;

// Counts down the special offer on the main display, and opens its window when one begins. It shows itself only while
// an offer runs; data leaves it shown, or it would never wake.
class UISpecialOfferButton : public Component {
    OBJECT(UISpecialOfferButton, Component)
public:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnOfferBegin(OfferType& offer, int64_t timeout);
    void OnOfferRefresh(OfferType& offer, int64_t timeout);
    void OnOfferEnds(int64_t timeout);
    void ShowAnew();
    void ClockTick();

    Ref<Text> Timer;
    int LastSecondsLength = 600;  // from then on it counts seconds, before that minutes
    Ref<ParticleSystem> LastSecondsEffect;
    int LastSecondsEmit = 3;  // with each of them
    Color ColorNormal, ColorLastSeconds;

    int64_t lastMinute = -1;  // the one that is shown
};
