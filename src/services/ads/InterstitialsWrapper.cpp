/*
 * Registers the interstitial source's type, without fields of its own.
 */
#include "services/ads/InterstitialsWrapper.h"

#include "engine/object/Fields.h"

FIELDS(InterstitialsWrapper)
