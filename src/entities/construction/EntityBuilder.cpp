#include "entities/construction/EntityBuilder.h"

#include "engine/object/Fields.h"

FIELDS(EntityBuilder)
