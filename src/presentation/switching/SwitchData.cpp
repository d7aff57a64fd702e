/*
 * Registers the base of mode entries, which adds no fields.
 */
#include "presentation/switching/SwitchData.h"

#include "engine/object/Fields.h"

FIELDS(SwitchData)
