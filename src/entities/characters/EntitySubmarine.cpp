/*
 * Names no fields of the submarine's own to the object system.
 */
#include "entities/characters/EntitySubmarine.h"

#include "engine/object/Fields.h"

FIELDS(EntitySubmarine)
