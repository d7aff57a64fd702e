/*
 * Listens for the return event from waking on, and decides in OnReturn whether it cancels a drag,
 * leads home or opens this window. TryOpen picks the banner before anything is shown and quits the
 * game when there is none. The overrides of waking, enabling, disabling and opening run the base
 * class first.
 */
#include "services/promotion/QuitWindow.h"

#include "camera/GameCamera.h"
#include "core/platform/NativeTools.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "online/profiles/Players.h"
#include "services/offerwall/TapjoyVostek.h"
#include "state/player/Player.h"
#include "ui/windows/GUIManager.h"
#include "world/map/Map.h"

FIELDS(QuitWindow, closeButton, MoreAppsButton, QuitButton)

void QuitWindow::OnWake() {
    BannerRouterWindow::OnWake();
    closeButton->OnClick.AddOnce<&WindowBase::CloseAll>(this);
    QuitButton->OnClick.AddOnce<&NativeTools::QuitApplication>();
    MoreAppsButton->OnClick.AddOnce<&QuitWindow::MoreAppsButtonClick>(this);
    GUIManager::OnReturn.AddOnce<&QuitWindow::OnReturn>(this);
}

// It must stay touchable, whatever a guided step has blocked.
void QuitWindow::OnEnable() {
    BannerRouterWindow::OnEnable();
    GameCamera::Allow(this, GameCamera::Restrictions::None, GetObject());
}

void QuitWindow::OnDisable() {
    BannerRouterWindow::OnDisable();
    GameCamera::Disallow(this);
}

void QuitWindow::OnReturn(bool wasAnyOpen) {
    if (wasAnyOpen) return;
    // What is being placed is given up first.
    if (Map::IsDragging() && Map::Instance()->DragCancel(false)) return;
    // Also reached when DragCancel returned false, so a drag that wasn't cancelled doesn't swallow
    // the key.
    if (!Player::IsAtHome()) Players::ReturnHome();
    else Open();
}

bool QuitWindow::TryOpen() {
    // Picked this early because the answer decides whether to open; OnOpen then shows this same
    // pick.
    LoadBanner();
    if (CurrentPromo) return BannerRouterWindow::TryOpen();
    NativeTools::QuitApplication();
    return false;
}

void QuitWindow::OnOpen() {
    BannerRouterWindow::OnOpen();
    MoreAppsButton->GetObject().SetActive(TapjoyVostek::OffersCached());
}

void QuitWindow::MoreAppsButtonClick() {
    TapjoyVostek::ShowOffers();
    Close();
}
