/*
 * Lists the fields of a button look and of its table.
 */
#include "ui/buttons/EnhancedButtonSettings.h"

#include "engine/object/Fields.h"

FIELDS(EnhancedButtonLook, Duration, PressedSize, PressedStartColor, PressedColor, Mode, PressSound)
FIELDS(EnhancedButtonSettings, Rows)
