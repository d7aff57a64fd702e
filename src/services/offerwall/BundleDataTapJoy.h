#pragma once

#include "core/platform/Bundle.h"

// What one store's build knows of the offerwall.
class BundleDataTapJoy : public BundleData {
    OBJECT(BundleDataTapJoy, BundleData)
public:
    bool UseOfferWall = true;
    bool UseVideo = false;

    // The secret "offerwallSDKKey"; empty when it isn't set.
    std::string SDKKey() const;
};

namespace ExBundleDataTapJoy {

// Null when there is no bundle, or it has no such part.
BundleDataTapJoy* TapJoy(const Bundle* bundle);

}
