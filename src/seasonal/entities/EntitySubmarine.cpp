/*
 * Registers EntitySubmarine with the object system, listing no fields of its own.
 */
#include "seasonal/entities/EntitySubmarine.h"

#include "engine/object/Fields.h"

FIELDS(EntitySubmarine)
