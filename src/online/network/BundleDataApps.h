#pragma once

#include "core/platform/Bundle.h"

// The promoted apps of one store's build.
class BundleDataApps : public BundleData {
    OBJECT(BundleDataApps, BundleData)
public:
    std::vector<std::string> RotatingBundles;

    void RegisterRotatingApp(const std::string& bundleId);
    // Whether the game may look if that app is installed: one platform allows it only for those it has declared.
    bool CanCheckApp(std::string_view bundleId) const;
};

namespace ExBundleDataApps {

// Null when there is no bundle, or it has no such part.
BundleDataApps* Applications(const Bundle* bundle);

}
