#pragma once

#include "services/promotion/BannerRouterWindow.h"

// What the back key does when no window is open: it leads home from a visit, and at home it asks whether to leave the
// game, over a banner. Without a banner it doesn't ask.
class QuitWindow : public BannerRouterWindow {
    OBJECT(QuitWindow, BannerRouterWindow)
public:
    void OnReturn(bool wasAnyOpen);
    void MoreAppsButtonClick();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    bool TryOpen() override;
    void OnOpen() override;

private:
    Ref<Button> closeButton, MoreAppsButton, QuitButton;
};
