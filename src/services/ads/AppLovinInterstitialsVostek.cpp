/*
 * Shows interstitials of the mediation service and reports the outcome through InterShown.
 */
#include "services/ads/AppLovinInterstitialsVostek.h"

#include "engine/object/Fields.h"

FIELDS(AppLovinInterstitialsVostek)

void AppLovinInterstitialsVostek::ShowInter() {
    if (IsReady()) Show();
    else InterShown(false, AdMediation::UnknownNetwork);
}

void AppLovinInterstitialsVostek::OnShowing(AdMediation::Moment moment) {
    // Only closing ends a show; the next load waits for it.
    if (moment != AdMediation::Moment::Hidden) return;
    InterShown(true, network);
    LoadNext();
}
