#pragma once

#include "state/entities/EntityBase.h"

// An entity that is never saved.
class EntityTemporary : public EntityBase {
    OBJECT(EntityTemporary, EntityBase)
protected:
    void Init() override;
};
