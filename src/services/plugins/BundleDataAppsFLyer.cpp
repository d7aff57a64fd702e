/*
 * Registers the build's fields, and takes the key from Secrets, not from a field.
 */
#include "services/plugins/BundleDataAppsFLyer.h"

#include "engine/object/Fields.h"
#include "state/profile/Secrets.h"

FIELDS(BundleDataAppsFLyer, appID, isDebug)

std::string BundleDataAppsFLyer::DevKey() const { return Secrets::Get("attributionDevKey"); }
