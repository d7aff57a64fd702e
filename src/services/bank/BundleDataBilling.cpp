/*
 * Builds the link to the game's store page: IOS needs the authored MarketKey, WEB an address from
 * the server configuration, and the others the bundle identifier.
 */
#include "services/bank/BundleDataBilling.h"

#include "core/platform/BundleManager.h"
#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"
#include "online/network/ServerConfig.h"

FIELDS(BundleDataBilling, MarketKey)

std::string BundleDataBilling::StoreAppLink() { return StoreAppLink(CurrentBundle::Platform()); }

std::string BundleDataBilling::StoreAppLink(PlatformType platform) {
    // Taken from the current bundle whichever platform is asked for. Only the IOS case reads it,
    // and it may be null, which leaves the id empty.
    const BundleDataBilling* billing = ExBundleDataBilling::Store(BundleManager::CurrentBundle());
    switch (platform) {
    case PlatformType::AMAZON: return "amzn://apps/android?p=" + CurrentBundle::Identifier();
    case PlatformType::IOS: return "https://apps.apple.com/app/id" + (billing ? billing->MarketKey : "");
    case PlatformType::WEB: return ServerConfig::FormumURL();
    case PlatformType::BAZAAR: return "bazaar://details?id=" + CurrentBundle::Identifier();
    // Any platform without a case of its own ends here.
    default: return "market://details?id=" + CurrentBundle::Identifier();
    }
}

BundleDataBilling* ExBundleDataBilling::Store(const Bundle* bundle) {
    return bundle ? bundle->GetData<BundleDataBilling>() : nullptr;
}
