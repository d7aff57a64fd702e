#pragma once

#include "core/platform/Bundle.h"
#include "services/ads/AdPlacementData.h"

// What one store's build knows of advertising. The sources are made in the order of their placements.
class BundleDataAds : public BundleData {
    OBJECT(BundleDataAds, BundleData)
public:
    std::vector<AdPlacementData> VideoAdPlacements;
    std::vector<InterAdPlacementData> InterstitialAdPlacements;
    std::vector<BannerAdPlacementData> BannerAdPlacements;

    // For services that know the application by a key of its own: secrets, empty when they aren't set.
    std::string ApplicationKey() const;
    std::string SecondApplicationKey() const;
};

namespace ExBundleDataAds {

// Null when there is no bundle, or it has no such part.
BundleDataAds* Ads(const Bundle* bundle);

}
