/*
 * Registers the drop animation base with no data fields of its own.
 */
#include "presentation/drops/DropAnimation.h"

#include "engine/object/Fields.h"

FIELDS(DropAnimation)
