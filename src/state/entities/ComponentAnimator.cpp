/*
 * Declares the component kind as one without authored fields of its own.
 */
#include "state/entities/ComponentAnimator.h"

#include "engine/object/Fields.h"

FIELDS(ComponentAnimator)
