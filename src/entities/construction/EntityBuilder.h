#pragma once

#include "state/entities/EntityBase.h"

// A construction site.
class EntityBuilder : public EntityBase {
    OBJECT(EntityBuilder, EntityBase)
};
