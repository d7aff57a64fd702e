/*
 * Registers the banner source's type, which has no fields of its own.
 */
#include "services/ads/BannersWrapper.h"

#include "engine/object/Fields.h"

FIELDS(BannersWrapper)
