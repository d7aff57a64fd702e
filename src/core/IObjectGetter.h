#pragma once

#include "engine/object/Event.h"

namespace Engine {
class SceneObject;
}

// Supplies a scene object that may come, go or be exchanged.
class IObjectGetter {
public:
    Event<> OnGameObjectChanged;

    virtual ~IObjectGetter() = default;
    virtual SceneObject* GetGameObject() const = 0;
};
