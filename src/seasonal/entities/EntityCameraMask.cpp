/*
 * Registers EntityCameraMask with the object system, listing no fields of its own.
 */
#include "seasonal/entities/EntityCameraMask.h"

#include "engine/object/Fields.h"

FIELDS(EntityCameraMask)
