/*
 * Reads the offerwall's part of a store's build; its key is fetched from the secrets at each call.
 */
#include "services/offerwall/BundleDataTapJoy.h"

#include "engine/object/Fields.h"
#include "state/profile/Secrets.h"

FIELDS(BundleDataTapJoy, UseOfferWall, UseVideo)

std::string BundleDataTapJoy::SDKKey() const { return Secrets::Get("offerwallSDKKey"); }

BundleDataTapJoy* ExBundleDataTapJoy::TapJoy(const Bundle* bundle) {
    return bundle ? bundle->GetData<BundleDataTapJoy>() : nullptr;
}
