/*
 * Shows its object only while the current player's load has failed, checked at waking and again on
 * the events before and after a load; a tap passes on to the settings window.
 */
#include "windows/main_display/FailedLoadSign.h"

#include "engine/object/Fields.h"
#include "state/player/Player.h"
#include "windows/settings/UISettingsInterface.h"

FIELDS(FailedLoadSign)
METHODS(FailedLoadSign, Explain)

void FailedLoadSign::OnWake() {
    Player::OnBeforeLoad.AddOnce<&FailedLoadSign::Refresh>(this);
    Player::OnLoadFinished.AddOnce<&FailedLoadSign::Refresh>(this);
    Refresh();
}

void FailedLoadSign::Refresh() { GetObject().SetActive(Player::Current() && Player::Current()->HasFailedToLoad()); }

void FailedLoadSign::Explain() { UISettingsInterface::TellOfFailedLoad(); }
