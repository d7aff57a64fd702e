/*
 * Gives sources without a self-test of their own one that passes.
 */
#include "services/ads/VideoAdsWrapper.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(VideoAdsWrapper)

bool VideoAdsWrapper::SelfTest() const {
    Log::Info(Format("{0} have no any test.", ProviderName));
    return true;
}
