#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Camera;
}

// Turns a flat picture to the camera when it is shown or gets another parent; it doesn't follow the camera afterwards.
class Billboard : public Component {
    OBJECT(Billboard, Component)
public:
    bool Flip = false;
    bool FlipWithScale = false;  // mirrors by a negative x scale rather than by half a turn
    bool FlipRandom = false;     // its place decides, always in the same way
    bool InvertRotation = false;

    struct Turn {
        bool flip = false, flipWithScale = false, nullifyZ = false, invertRotation = false;
    };
    // Without a camera the main one is taken; without that nothing happens.
    static void ApplyBillboardRotation(SceneObject& object, const Camera* camera, const Turn& turn);
    static void ApplyBillboardRotation(SceneObject& object, Quaternion rotation, bool flip, bool flipWithScale);

    void Rotate(const Camera* camera = nullptr);
    bool GetFlipped() const;

    void OnEnable() override { Rotate(); }
    void OnStart() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    bool initialized = false;  // it has met a camera
};
