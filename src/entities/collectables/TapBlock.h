#pragma once

#include "engine/object/Ref.h"

class ComponentMapObjectData;
class EntityBase;

// Keeps taps from an entity for as long as it exists: in a routine, until that ends, fails or is stopped.
class TapBlock {
public:
    TapBlock(const EntityBase& entity, const Object& blocker, uint8_t priority);
    TapBlock(const TapBlock&) = delete;
    ~TapBlock();

private:
    Ref<ComponentMapObjectData> map;
    Ref<const Object> blocker;
};
