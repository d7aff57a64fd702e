#pragma once

#include "engine/scene/Component.h"

namespace Engine {

// Looks along its object's +z and fills the screen; its object's scale doesn't count. Screen points are pixels from
// the lower left corner, viewport points run from 0 to 1; the z of both is the distance along the view.
class Camera : public Component {
    OBJECT(Camera, Component)
public:
    static constexpr std::string_view MainTag = "MainCamera";

    // These three know the active and enabled ones only.
    static Camera* Main() { return WithTag(MainTag); }
    static Camera* WithTag(std::string_view tag);
    // In the order in which they draw: by depth, the lowest first.
    static const std::vector<Camera*>& All();

    bool orthographic = true;
    float orthographicSize = 5;  // half the height that is seen
    float fieldOfView = 60;      // from bottom to top
    float nearPlane = 0.3f, farPlane = 1000;
    float depth = 0;
    LayerMask layers = LayerMask::Everything();
    std::optional<Color> background;  // without one it draws over the cameras before it

    Vector2Int PixelSize() const;
    float Aspect() const;
    Matrix View() const;
    Matrix Projection() const;

    Vector3 WorldToViewport(Vector3 point) const;
    Vector3 WorldToScreen(Vector3 point) const;
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 point) const;
    // From the near plane, with a direction of length 1.
    Ray ViewportToRay(Vector2 point) const;
    Ray ScreenToRay(Vector2 point) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    Vector2 HalfExtentAt(float distance) const;
};

}
