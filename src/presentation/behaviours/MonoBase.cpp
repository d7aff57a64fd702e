/*
 * Registers a component that adds no fields or behaviour of its own.
 */
#include "presentation/behaviours/MonoBase.h"

#include "engine/object/Fields.h"

FIELDS(MonoBase)
