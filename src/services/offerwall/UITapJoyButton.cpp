#include "services/offerwall/UITapJoyButton.h"

#include "engine/object/Fields.h"
#include "services/offerwall/TapjoyVostek.h"

FIELDS(UITapJoyButton)
METHODS(UITapJoyButton, Press)

void UITapJoyButton::OnWake() {
    TapjoyVostek::OnOffersChanged.AddOnce<&UITapJoyButton::Refresh>(this);
    Refresh();
}

void UITapJoyButton::Refresh() { GetObject().SetActive(TapjoyVostek::OffersCached()); }
void UITapJoyButton::Press() { TapjoyVostek::ShowOffers(); }
