/*
 * Converts between screen and world by sending camera rays to the plane y = 0. Screen pixels
 * become fractions of the viewport, then a ray, then the point where it meets the ground.
 * SetWorldCamera has to run first, because it stores both the camera that the conversions fall
 * back on and the shift per unit of height that flattening uses. The interface's camera is looked
 * up on first use instead.
 */
#include "camera/GroundGeometry.h"

#include "camera/GameCamera.h"
#include "core/ISizeDefine.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Input.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Frame.h"

static constexpr float FakeGUIDistance = 100;

static Camera* FindGUICamera() {
    SceneObject* tagged = Scenes::FindByTag("GUICamera");
    if (Camera* camera = tagged ? tagged->GetComponent<Camera>() : nullptr) return camera;
    for (Canvas* canvas : Scenes::FindAll<Canvas>())
        if (Camera* camera = canvas->GetCamera()) return camera;
    Log::Error("Unable to find GUI Camera. Try adding GUICamera tag to it");
    return nullptr;
}

void GroundGeometry::SetWorldCamera(Camera& camera) {
    worldCamera = &camera;
    Vector3 angles = glm::radians(camera.GetObject().Euler());
    // A view pitched down by x passes 1 / tan(x) along the ground for each unit of height. At a
    // pitch of 45 degrees and a yaw of 0 this is (0, 0, 1); a level view has no finite value.
    heightPerCell = Vector3(std::sin(angles.y), 0, std::cos(angles.y)) / std::tan(angles.x);
}

Camera* GroundGeometry::GetCamera() { return worldCamera; }

Camera* GroundGeometry::GUICamera() {
    if (!guiCamera) guiCamera = FindGUICamera();
    return guiCamera;
}

Vector3 GroundGeometry::PointViewport2World(Vector2 point, const Camera* camera) {
    Vector3 ground = PointRaycast((camera ? camera : GetCamera())->ViewportToRay(point));
    return {ground.x, 0, ground.z};
}

Vector3 GroundGeometry::PointScreen2World(Vector2 point, const Camera* camera) {
    // From pixels to fractions: on a screen of 1000 by 500, the point (250, 250) becomes (0.25,
    // 0.5).
    return PointViewport2World(point / Vector2(Screen::Size()), camera);
}

Vector3 GroundGeometry::PointMouse() { return PointScreen2World(Input::PointerPosition()); }

Vector3 GroundGeometry::PointCamera() {
    const GameCamera* camera = GameCamera::Instance();
    if (!camera) return {};
    return camera->IsShowing() ? PointViewport2World({0.5f, 0.5f}) : camera->ScrollOffset();
}

Vector3 GroundGeometry::PointRaycast(Vector3 point, const Camera* camera) {
    return PointRaycast(Ray{point, (camera ? camera : GetCamera())->GetObject().Forward()});
}

Vector3 GroundGeometry::PointRaycast(const Ray& ray) { return ray.At(ray.DistanceToPlane(AxisUp, {})); }

Vector3 GroundGeometry::PointObject2Screen(const SceneObject* object) {
    // An object with a Frame is measured by the interface's camera; if none can be found, the
    // pointer's position is returned, as for null.
    const Camera* camera = !object ? nullptr : object->GetComponent<Frame>() ? GUICamera() : GetCamera();
    return {camera ? Vector2(camera->WorldToScreen(object->Position())) : Input::PointerPosition(), 0};
}

Vector3 GroundGeometry::PointScreen2FakeGUI(Vector3 point) {
    return GetCamera()->ScreenToRay(point).At(FakeGUIDistance);
}

Vector3 GroundGeometry::PointObject2FakeGUI(const SceneObject* object) {
    return PointScreen2FakeGUI(PointObject2Screen(object));
}

Vector3 GroundGeometry::PointHeightOffset(const ISizeDefine* sized) {
    return sized ? PointHeightOffset(sized->Size().y * 0.5f) : Vector3();
}

Vector3 GroundGeometry::PointFlattenHeight(Vector3 position) {
    return Vector3(position.x, 0, position.z) + PointHeightOffset(position.y);
}

std::optional<Vector3> GroundGeometry::PointCenter(std::span<const Spawned<>> objects) {
    Vector3 sum;
    float count = 0;
    for (const SceneObject* object : objects) {
        if (!object) continue;
        sum += PointFlattenHeight(object->Position());
        ++count;
    }
    return count > 0 ? std::optional(sum / count) : std::nullopt;
}

int GroundGeometry::SortByDistance(const IPositionDefine& first, const IPositionDefine& second, Vector3 centre) {
    // The sign is taken before the cast, which would turn a small difference such as 0.4 into 0.
    return int(glm::sign(Distance(first, centre) - Distance(second, centre)));
}
