/*
 * Describes the ad placements for serialization and finds them in a bundle. Identifiers of the
 * company and application come from Secrets at each call and aren't among the fields.
 */
#include "services/ads/BundleDataAds.h"

#include "engine/object/Fields.h"
#include "state/profile/Secrets.h"

FIELDS(AdPlacementData, providerName, wrapperType, placementID, requestParameters, expectedCPM)
FIELDS(InterAdPlacementData)
FIELDS(BannerAdPlacementData)
FIELDS(BundleDataAds, VideoAdPlacements, InterstitialAdPlacements, BannerAdPlacements)

std::string AdPlacementData::companyID() const { return Secrets::Get("adsCompanyID"); }
std::string BundleDataAds::ApplicationKey() const { return Secrets::Get("adsApplicationKey"); }
std::string BundleDataAds::SecondApplicationKey() const { return Secrets::Get("adsSecondApplicationKey"); }

BundleDataAds* ExBundleDataAds::Ads(const Bundle* bundle) {
    // The managers pass the current bundle here untested and check only the result.
    return bundle ? bundle->GetData<BundleDataAds>() : nullptr;
}
