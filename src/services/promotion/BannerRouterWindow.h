#pragma once

#include "services/promotion/GamePromo.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
}
class BannerButton;
class ModeSwitcher;

// A window with a banner of a promoted game, and two buttons that bring another. Build on the template
// "promotion/Window", and name the derived class in its "parts".
class BannerRouterWindow : public WindowBase {
    OBJECT(BannerRouterWindow, WindowBase)
public:
    void OnDisable() override;

protected:
    void OnOpen() override;
    void OnClose() override;

    // Hides the present banner and picks another. CurrentPromo is set only when there is one.
    void LoadBanner();
    // Shows the picked banner; a new one when that is asked for, or there is none.
    void Next(bool clear);

    Ref<BannerButton> bannerButton;
    Ref<Button> prevButton, nextButton;
    Ref<ModeSwitcher> ViewModes;  // "Banner" and "No banner"

    Ref<GamePromo> CurrentGame;
    Ref<LoadedBase> CurrentPromo;
};
