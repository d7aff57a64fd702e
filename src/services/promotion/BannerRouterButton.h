#pragma once

#include "engine/object/Routine.h"
#include "services/promotion/BannerButton.h"

class TweenScale;

// Pops up on the main display with the icon of a promoted game, again and again. Its own object is always shown.
class BannerRouterButton : public BannerButton {
    OBJECT(BannerRouterButton, BannerButton)
public:
    void StartTimer(int seconds);
    void ShowIcon();
    void OnInitialized();

    void OnWake() override;
    void OnDestroy() override;

private:
    Routine ShowAndHide();
    void HideAndWait();

    int rotationPeriod = 8;  // how long an icon stays
    int firstShowDelay = 15;
    int delayPeriod = 30;  // between two icons
    Ref<TweenScale> scaler;

    RoutineHandle showing;
};
