/*
 * Turns the events of the rewarded and interstitial managers into statistics entries.
 * SubscribeEvents has to run before the managers raise anything, or those events go uncounted.
 * Shows are reported only when isOK is true.
 */
#include "services/ads/AdEvents.h"

#include "services/ads/AdsVostek.h"
#include "services/ads/InterstitialsVostek.h"
#include "services/statistics/Statistics.h"

static void OnVideoShown(bool isOK, const std::string& tag, const std::string& network) {
    if (isOK) Statistics::SetEvent(StatEvent::AD, {tag, network});
}

static void OnVideoError(const std::string& reason, const std::string& network) {
    Statistics::SetEvent(StatEvent::AD_FAIL, {reason, network});
}

// A total of 10 goes out as the event AD10.
static void OnTotalAdsWatched(int total) { Statistics::SetEvent(StatEvent::EVENT, Format("AD{0}", total)); }

static void OnInterShown(bool isOK, const std::string& window, const std::string& network) {
    if (isOK) Statistics::SetEvent(StatEvent::INTER, {window, network});
}

void ads::AdEvents::SubscribeEvents() {
    AdsVostek::OnVideoShown.AddOnce<&OnVideoShown>();
    AdsVostek::OnVideoError.AddOnce<&OnVideoError>();
    AdsVostek::OnTotalAdsWatched.AddOnce<&OnTotalAdsWatched>();
    InterstitialsVostek::OnInterShown.AddOnce<&OnInterShown>();
}
