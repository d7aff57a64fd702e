/*
 * Opening the window gives both side buttons a listener that brings another banner, then shows a
 * first one through Next. Next fetches by LoadBanner when told to or when CurrentPromo is null,
 * sets the mode and fills the banner button. OnDisable unloads the picture and drops both
 * references, so a later opening picks anew.
 */
#include "services/promotion/BannerRouterWindow.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "presentation/switching/ModeSwitcher.h"
#include "services/promotion/BannerButton.h"
#include "services/promotion/BannerRouter.h"
#include "services/statistics/Statistics.h"

FIELDS(BannerRouterWindow, bannerButton, prevButton, nextButton, ViewModes)

void BannerRouterWindow::LoadBanner() {
    if (bannerButton) bannerButton->GetObject().SetActive(false);
    if (!BannerRouter::Initialized()) return;
    const BannerRouter::Picked picked = BannerRouter::GetRandomBanner();
    CurrentGame = picked.game;
    CurrentPromo = picked.promo;
}

void BannerRouterWindow::OnOpen() {
    for (Button* button : {prevButton.Get(), nextButton.Get()})
        if (button) button->AddListener({this, [this] { Next(true); }});
    // False keeps a pick made before opening, such as the one QuitWindow makes in TryOpen.
    Next(false);
}

void BannerRouterWindow::OnClose() {
    for (Button* button : {nextButton.Get(), prevButton.Get()})
        if (button) button->RemoveAllListeners();
}

void BannerRouterWindow::OnDisable() {
    if (CurrentPromo) CurrentPromo->UnTexture();
    CurrentGame = nullptr;
    CurrentPromo = nullptr;
}

void BannerRouterWindow::Next(bool clear) {
    if (clear || !CurrentPromo) LoadBanner();
    const bool found = bool(CurrentPromo);
    if (ViewModes) ViewModes->SetMode(found ? "Banner" : "No banner");
    if (!bannerButton) return;
    bannerButton->GetObject().SetActive(found);
    // From here CurrentPromo is set, which Init and the event rely on.
    if (!found) return;
    bannerButton->Init(CurrentGame, CurrentPromo);
    Statistics::SetEvent(StatEvent::BANNER_SHOW, CurrentPromo->Name);
}
