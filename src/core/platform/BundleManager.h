#pragma once

#include "core/data/DataAssetInstance.h"
#include "core/platform/Bundle.h"

// The bundles of all stores.
class BundleManager : public DataAssetInstance<BundleManager> {
    OBJECT(BundleManager, Object)
public:
    // The one named as the running build is; null when there is none.
    static Bundle* CurrentBundle();
    template <class T> static T* GetData() {
        Bundle* bundle = CurrentBundle();
        return bundle ? bundle->GetData<T>() : nullptr;
    }

private:
    std::vector<Owned<Bundle>> Bundles;
};
