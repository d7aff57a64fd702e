#pragma once

namespace Engine {
class SceneObject;
}

// A component that takes long presses on its object of the world, or on one below it.
class IClickChargeable {
public:
    virtual ~IClickChargeable() = default;
    virtual SceneObject& GetSceneObject() const = 0;
    virtual void OnTapCharged() = 0;
};
