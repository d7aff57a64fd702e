/*
 * Lists no fields; both tutorial hooks of the class are empty.
 */
#include "entities/characters/EntityCameraMask.h"

#include "engine/object/Fields.h"

FIELDS(EntityCameraMask)
