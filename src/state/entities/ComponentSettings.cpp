/*
 * Declares the base settings class as one without authored fields.
 */
#include "state/entities/ComponentSettings.h"

#include "engine/object/Fields.h"

FIELDS(ComponentSettings)
