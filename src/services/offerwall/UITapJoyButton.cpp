/*
 * Keeps its object active only while TapjoyVostek has cached offers, and asks again on waking,
 * when the offers change and after a player has loaded. A press opens the offerwall.
 */
#include "services/offerwall/UITapJoyButton.h"

#include "engine/object/Fields.h"
#include "services/offerwall/TapjoyVostek.h"
#include "state/player/Player.h"

FIELDS(UITapJoyButton)
METHODS(UITapJoyButton, Press)

void UITapJoyButton::OnWake() {
    TapjoyVostek::OnOffersChanged.AddOnce<&UITapJoyButton::Refresh>(this);
    Player::OnAfterLoaded.AddOnce<&UITapJoyButton::Refresh>(this);  // another profile may not have its level
    Refresh();
}

void UITapJoyButton::Refresh() { GetObject().SetActive(TapjoyVostek::OffersCached()); }
void UITapJoyButton::Press() { TapjoyVostek::ShowOffers(); }
