/*
 * Opens the shop at home, leads back from a visit, and keeps the count on the badge. A change of
 * the active player sets the look and then counts; windows that open or close and level-ups only
 * count again.
 */
#include "windows/main_display/ShopButton.h"

#include "economy/shop/NewsReport.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "online/profiles/Players.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/player/Player.h"
#include "ui/windows/GUIManager.h"
#include "windows/shop/ShopWindow.h"

FIELDS(ShopButton, modeSwitcher, newInShopCountText)
METHODS(ShopButton, ShowButtonTap)

void ShopButton::OnWake() {
    instance = this;
    Player::OnActiveChanged.Add<&ShopButton::SetMode>(this);
    GUIManager::OnWindowOpened.Add<&ShopButton::RefreshCount>(this);
    GUIManager::OnWindowClosed.Add<&ShopButton::RefreshCount>(this);
    Player::OnLevelUp.Add<&ShopButton::RefreshCount>(this);
}

void ShopButton::ShowButtonTap() {
    if (Player::IsAtHome()) ShopWindow::Show();
    else Players::ReturnHome();
}

void ShopButton::SetMode(Player& player) {
    if (modeSwitcher) modeSwitcher->SetMode(Player::IsCurrent(&player) ? Looks::Home : Looks::Visit);
    RefreshCount();
}

void ShopButton::RefreshCount() {
    // The look decides here, not the player, so SetMode has to switch it before it counts. Without
    // a switcher the button counts as at home.
    const bool isHome = !modeSwitcher || modeSwitcher->Mode() == int(Looks::Home);
    const int news = isHome ? NewsReport::CurrentReport().ShopNewsCount() : 0;
    if (news > 0) newInShopCountText->SetText(ToText(news));
    newInShopCountText->GetObject().Parent()->SetActive(news > 0);
}
