/*
 * Writes the number of shop news into its badge with each refresh of the main display. Away from
 * home the number counts as zero, and at zero the badge hides and its text stays.
 */
#include "windows/main_display/NewShopItemsIndicator.h"

#include "economy/shop/NewsReport.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "state/player/Player.h"
#include "windows/main_display/UIMainInterface.h"

FIELDS(NewShopItemsIndicator, count, pattern)

void NewShopItemsIndicator::OnWake() {
    UIMainInterface::callRefresh.AddOnce<&NewShopItemsIndicator::Refresh>(this);
    Refresh();
}

void NewShopItemsIndicator::Refresh() {
    int news = Player::IsAtHome() ? NewsReport::CurrentReport().ShopNewsCount() : 0;
    GetObject().SetActive(news > 0);
    if (news > 0) count->SetText(Format(pattern, news));
}
