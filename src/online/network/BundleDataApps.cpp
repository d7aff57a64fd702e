/*
 * Keeps a bundle's promoted apps and decides from that list which ones may be looked for.
 */
#include "online/network/BundleDataApps.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"

FIELDS(BundleDataApps, RotatingBundles)

void BundleDataApps::RegisterRotatingApp(const std::string& bundleId) { ExList::AddOnce(RotatingBundles, bundleId); }

bool BundleDataApps::CanCheckApp(std::string_view bundleId) const {
    // The list counts only for an owner on iOS: an unlisted app gives false there, but true
    // elsewhere or without an owner.
    return !Owner() || Owner()->Platform != PlatformType::IOS || ExList::Contains(RotatingBundles, bundleId);
}

BundleDataApps* ExBundleDataApps::Applications(const Bundle* bundle) {
    return bundle ? bundle->GetData<BundleDataApps>() : nullptr;
}
