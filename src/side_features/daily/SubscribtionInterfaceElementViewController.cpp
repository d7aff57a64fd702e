/*
 * Chooses between the membership badge and the button by where the player is and whether the
 * booster is unlocked, at the start and when the main display calls for a refresh.
 */
#include "side_features/daily/SubscribtionInterfaceElementViewController.h"

#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "state/player/Player.h"
#include "windows/main_display/UIMainInterface.h"

FIELDS(SubscribtionInterfaceElementViewController, subscribtionIndicator, subscribtionButton)

void SubscribtionInterfaceElementViewController::OnWake() {
    UIMainInterface::callRefresh.AddOnce<&SubscribtionInterfaceElementViewController::CheckState>(this);
}

void SubscribtionInterfaceElementViewController::CheckState() {
    const bool isHome = Player::IsAtHome();
    const bool isMember = VIP::BoosterIsUnlocked(BoosterType::Subscribtion);
    // At home exactly one of the two is shown, on a visit neither.
    subscribtionIndicator->GetObject().SetActive(isHome && isMember);
    subscribtionButton->GetObject().SetActive(isHome && !isMember);
}
