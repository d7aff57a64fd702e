/*
 * Registers the common base of the loaders, which lists no fields.
 */
#include "state/profile/PlayerLoaderBase.h"

#include "engine/object/Fields.h"

FIELDS(PlayerLoaderBase)
