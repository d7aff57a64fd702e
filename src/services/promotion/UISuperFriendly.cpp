/*
 * After opening, shows or hides the area around the banner button, depending on whether the base
 * class found a promo.
 */
#include "services/promotion/UISuperFriendly.h"

#include "engine/object/Fields.h"
#include "services/promotion/BannerButton.h"

FIELDS(UISuperFriendly)

void UISuperFriendly::OnOpen() {
    BannerRouterWindow::OnOpen();
    SetVisibleBanner(bool(CurrentPromo));
}

void UISuperFriendly::SetVisibleBanner(bool isVisible) {
    SceneObject* area = bannerButton ? bannerButton->GetObject().Parent() : nullptr;
    if (area && area->IsActive() != isVisible) area->SetActive(isVisible);
}
