#pragma once

#include "engine/object/Ref.h"

class EntityBase;

// A window that acts on entities while it is open.
class ITargetedWindow {
public:
    virtual std::vector<Ref<EntityBase>> GetTargets() const = 0;

protected:
    ~ITargetedWindow() = default;
};
