#pragma once

#include "core/platform/Bundle.h"

// What one store's build knows of its store.
class BundleDataBilling : public BundleData {
    OBJECT(BundleDataBilling, BundleData)
public:
    std::string MarketKey;  // the store's key for the game; on IOS its id there

    // The game's page in the store of this build, or of that platform.
    static std::string StoreAppLink();
    static std::string StoreAppLink(PlatformType platform);
};

namespace ExBundleDataBilling {

// Null when there is no bundle, or it has no such part.
BundleDataBilling* Store(const Bundle* bundle);

}
