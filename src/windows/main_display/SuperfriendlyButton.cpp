/*
 * Checks at waking and with each refresh of the main display whether the player is at home and the
 * network is available to him.
 */
#include "windows/main_display/SuperfriendlyButton.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "windows/main_display/UIMainInterface.h"

FIELDS(SuperfriendlyButton)

void SuperfriendlyButton::OnWake() {
    UIMainInterface::callRefresh.AddOnce<&SuperfriendlyButton::Refresh>(this);
    Refresh();
}

void SuperfriendlyButton::Refresh() { GetObject().SetActive(Player::IsAtHome() && Player::FBAvailible()); }
