#pragma once

#include "engine/object/Type.h"

class ComponentController;

// What an entity kind authors for a component and all its entities share.
class ComponentSettings : public Object {
    OBJECT(ComponentSettings, Object)
public:
    ComponentController& Owner() const { return *owner; }

private:
    friend class ComponentList;
    ComponentController* owner = nullptr;
};
