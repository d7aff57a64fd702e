/*
 * Finds the running build's bundle by comparing each BundleName with the identifier in
 * BuildSettings; the first match wins.
 */
#include "core/platform/BundleManager.h"

#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"

FIELDS(BundleManager, Bundles)

Bundle* BundleManager::CurrentBundle() {
    if (BundleManager* manager = Instance())
        for (Owned<Bundle>& bundle : manager->Bundles)
            if (bundle && bundle->BundleName == ::CurrentBundle::Identifier()) return bundle;
    return nullptr;
}
