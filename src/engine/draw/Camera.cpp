/*
 * Lists the enabled cameras and converts points between world, viewport and screen. The screen
 * functions scale by PixelSize and rely on the viewport ones, which use HalfExtentAt for both
 * kinds of projection. View and Projection give the matrices for drawing.
 */
#include "engine/draw/Camera.h"

#include "engine/object/Fields.h"
#include "engine/system/Screen.h"

namespace Engine {

FIELDS(Camera, orthographic, orthographicSize, fieldOfView, nearPlane, farPlane, depth, layers, background)

static std::vector<Camera*> cameras;

void Camera::OnEnable() { cameras.push_back(this); }
void Camera::OnDisable() { std::erase(cameras, this); }

const std::vector<Camera*>& Camera::All() {
    // Sorted anew on each call, since depth is a public field that can change meanwhile. Id
    // decides between equal depths.
    std::ranges::sort(cameras, {}, [](const Camera* camera) { return std::pair(camera->depth, camera->Id()); });
    return cameras;
}

Camera* Camera::WithTag(std::string_view tag) {
    for (Camera* camera : cameras)
        if (camera->GetObject().Tag() == tag) return camera;
    return nullptr;
}

// At least 1 by 1, so that Aspect never divides by zero.
Vector2Int Camera::PixelSize() const { return glm::max(Screen::Size(), 1); }
float Camera::Aspect() const { return float(PixelSize().x) / float(PixelSize().y); }

Matrix Camera::View() const {
    // The camera looks along +z but glm's default projections along -z, so z is mirrored once the
    // rotation is undone.
    Matrix turn = glm::scale(Matrix(1), {1, 1, -1}) * glm::mat4_cast(glm::inverse(GetObject().Rotation()));
    return glm::translate(turn, -GetObject().Position());
}

Matrix Camera::Projection() const {
    if (!orthographic) return glm::perspective(glm::radians(fieldOfView), Aspect(), nearPlane, farPlane);
    Vector2 half = HalfExtentAt(0);
    return glm::ortho(-half.x, half.x, -half.y, half.y, nearPlane, farPlane);
}

Vector2 Camera::HalfExtentAt(float distance) const {
    // At distance 10, a fieldOfView of 90 gives 10 * tan(45 degrees) = 10 upwards and as much
    // downwards. An orthographic camera ignores the distance.
    float height = orthographic ? orthographicSize : distance * std::tan(glm::radians(fieldOfView) / 2);
    return {height * Aspect(), height};
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
    Vector3 local = glm::inverse(GetObject().Rotation()) * (point - GetObject().Position());
    Vector2 half = HalfExtentAt(local.z);
    // In the camera's own plane a perspective view has no extent, so the point counts as central
    // instead of being divided by zero.
    return {half.y == 0 ? Vector2(0.5f) : Vector2(local) / half * 0.5f + 0.5f, local.z};
}

Vector3 Camera::ViewportToWorld(Vector3 point) const {
    Vector3 local((Vector2(point) * 2.f - 1.f) * HalfExtentAt(point.z), point.z);
    return GetObject().Position() + GetObject().Rotation() * local;
}

Vector3 Camera::WorldToScreen(Vector3 point) const { return WorldToViewport(point) * Vector3(PixelSize(), 1); }
Vector3 Camera::ScreenToWorld(Vector3 point) const { return ViewportToWorld(point / Vector3(PixelSize(), 1)); }

Ray Camera::ViewportToRay(Vector2 point) const {
    Vector3 along = orthographic ? AxisForward : glm::normalize(Vector3((point * 2.f - 1.f) * HalfExtentAt(1), 1));
    return {ViewportToWorld({point, nearPlane}), GetObject().Rotation() * along};
}

Ray Camera::ScreenToRay(Vector2 point) const { return ViewportToRay(point / Vector2(PixelSize())); }

}
