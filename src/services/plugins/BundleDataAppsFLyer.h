#pragma once

#include "core/platform/Bundle.h"

// What one store's build knows of the attribution service.
class BundleDataAppsFLyer : public BundleData {
    OBJECT(BundleDataAppsFLyer, BundleData)
public:
    std::string appID;
    bool isDebug = false;

    // The secret "attributionDevKey"; empty when it isn't set.
    std::string DevKey() const;
};
