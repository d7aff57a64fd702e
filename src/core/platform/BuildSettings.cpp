/*
 * Names the build facts that the data asset can set.
 */
#include "core/platform/BuildSettings.h"

#include "engine/object/Fields.h"

FIELDS(BuildSettings, Identifier, Name, Version, Revision)
