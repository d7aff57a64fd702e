/*
 * Names the fields of the store's settings to the engine.
 */
#include "online/social/BundleDataFacebook.h"

#include "engine/object/Fields.h"

FIELDS(BundleDataFacebook, DeepLink, FacebookAppID, connectionType)
