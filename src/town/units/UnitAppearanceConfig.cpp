/*
 * Registers the two settings of a character's template as fields.
 */
#include "town/units/UnitAppearanceConfig.h"

#include "engine/object/Fields.h"

FIELDS(UnitAppearanceConfig, Height, IsInvertedHorizontal)
