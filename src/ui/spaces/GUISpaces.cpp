/*
 * Converts points between the world, the interface and the screen, and swaps the materials of
 * images without losing their drawing order. A conversion first projects the point to the screen
 * with the source's camera, then casts a ray back out with the target's. MultispacePosition keeps
 * a point in its source space and converts it only when asked.
 */
#include "ui/spaces/GUISpaces.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/system/Input.h"
#include "engine/ui/Image.h"
#include "presentation/switching/Materials.h"
#include "ui/windows/GUIManager.h"

namespace {

// From the camera.
constexpr float InterfaceDistance = 1, WorldDistance = 100;

// Both interface spaces share the interface's camera. Null means that no projection applies: for
// the screen itself, or when the camera is missing.
Camera* CameraOf(CoordSpace space) {
    if (space == CoordSpace::ScreenSpace) return nullptr;
    return space == CoordSpace::WorldSpace ? Camera::Main() : GUIManager::GetCamera();
}

Vector3 ToScreen(Vector3 point, CoordSpace source) {
    Camera* camera = CameraOf(source);
    if (!camera) return point;
    // A camera for this space comes from the manager's instance, so there is a root frame too.
    if (source == CoordSpace::UISpaceLocal) point = GUIManager::RootFrame()->GetObject().ToWorld(point);
    return camera->WorldToScreen(point);
}

// A screen point has no single depth in the target, so the spaces seen by a camera get a fixed
// distance along the ray. The local space takes the point where the ray meets the root frame, or
// the zero point if it misses.
Vector3 FromScreen(Vector3 point, CoordSpace target) {
    Camera* camera = CameraOf(target);
    if (!camera) return point;
    Ray ray = camera->ScreenToRay(point);
    if (target == CoordSpace::UISpaceLocal) return {GUIManager::RootFrame()->RayToLocal(ray).value_or(Vector2()), 0};
    return ray.origin + ray.direction * (target == CoordSpace::UISpace ? InterfaceDistance : WorldDistance);
}

// Compares addresses, so an image counts only if it uses the very material that Materials hands
// out.
bool IsPostDrawn(const Image& image) {
    using enum MaterialType;
    for (MaterialType type : {UIPostDraw, UIPostDrawAdditive, GrayscalePost})
        if (Materials::Get(type) == &image.GetMaterial()) return true;
    return false;
}

// Each mode has a pair of materials, so switching to Grayscale and back keeps an image on its
// side: UIPostDraw, GrayscalePost, UIPostDraw.
MaterialType MaterialFor(SpriteMode mode, bool postDrawn) {
    if (mode == SpriteMode::Grayscale) return postDrawn ? MaterialType::GrayscalePost : MaterialType::Grayscale;
    if (mode == SpriteMode::Additive) return postDrawn ? MaterialType::UIPostDrawAdditive : MaterialType::UIAdditive;
    return postDrawn ? MaterialType::UIPostDraw : MaterialType::UINormal;
}

}

CoordSpace GUISpaces::GetSpace(const SceneObject* object) {
    if (!object) return CoordSpace::ScreenSpace;
    return object->GetLayer() == UILayer || object->GetComponent<Frame>() ? CoordSpace::UISpace
                                                                          : CoordSpace::WorldSpace;
}

// Null stands for the pointer, whose position is already in pixels.
Vector3 GUISpaces::PositionConvert(const SceneObject* object, CoordSpace target) {
    return PositionConvert(object ? object->Position() : Vector3(Input::PointerPosition(), 0), GetSpace(object),
                           target);
}

Vector3 GUISpaces::PositionConvert(Vector3 point, CoordSpace source, CoordSpace target) {
    return source == target ? point : FromScreen(ToScreen(point, source), target);
}

void GUISpaces::ToggleSpriteMode(std::span<const Ref<Image>> images, SpriteMode mode) {
    // The current material is examined before it is replaced, as it alone tells which side the
    // image is on.
    for (Image* image : images)
        if (image) image->SetMaterial(Materials::Get(MaterialFor(mode, IsPostDrawn(*image))));
}

// Only a Frame decides the space here, not the layer. Without a target the point is zero in the
// interface's space.
GUISpaces::MultispacePosition::MultispacePosition(const SceneObject* target)
    : MultispacePosition(target,
                         !target || target->GetComponent<Frame>() ? CoordSpace::UISpace : CoordSpace::WorldSpace) {}

GUISpaces::MultispacePosition::MultispacePosition(const SceneObject* target, CoordSpace sourceSpace)
    : sourceSpace(sourceSpace), target(target), lastPosition(target ? target->Position() : Vector3()) {}

GUISpaces::MultispacePosition::MultispacePosition(Vector3 position, CoordSpace sourceSpace)
    : sourceSpace(sourceSpace), lastPosition(position) {}

// The stored point stays in the source space, so the result still follows the cameras after the
// target is gone.
Vector3 GUISpaces::MultispacePosition::GetPosition(CoordSpace targetSpace) {
    if (target) lastPosition = target->Position();
    return PositionConvert(lastPosition, sourceSpace, targetSpace);
}
