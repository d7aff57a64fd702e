/*
 * Lists no fields beyond those of Text itself.
 */
#include "ui/widgets/TextExtended.h"

#include "engine/object/Fields.h"

FIELDS(TextExtended)
