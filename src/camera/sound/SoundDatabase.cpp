/*
 * Registers the sound database as a type without fields of its own.
 */
#include "camera/sound/SoundDatabase.h"

#include "engine/object/Fields.h"

FIELDS(SoundDatabase)
