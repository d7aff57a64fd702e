/*
 * Places the object anew in each late frame from its start position and the camera's focus, then
 * decides whether it is visible.
 */
#include "camera/Paralax.h"

#include "camera/GameCamera.h"
#include "engine/draw/Renderer.h"
#include "engine/object/Fields.h"

FIELDS(Paralax, ParalaxLevel, DisabledMesh, DisableChildObjects, YBorder)

// Nothing of the camera is kept from frame to frame, so it doesn't matter which of the two wakes first.
void Paralax::OnLateFrame() {
    const GameCamera* camera = GameCamera::Instance();
    if (!camera) return;
    Vector3 right = camera->GetObject().Right(), up = camera->GetObject().Up();
    Vector3 paralaxCenter = GameCamera::PointRaycast(startPosition);
    Vector3 fromFocus = paralaxCenter - GameCamera::PointCamera();
    // With a level of 0.1, scenery 10 units to the right of the focus is moved 1 further right.
    Vector2 shift = ParalaxLevel * Vector2(glm::dot(right, fromFocus), glm::dot(up, fromFocus));
    Vector3 position = startPosition + right * shift.x + up * shift.y;
    GetObject().SetPosition(position);
    SetVisible(glm::dot(up, position) > LerpUnclamped(YBorder.x, YBorder.y, camera->GetZoom()));
}

void Paralax::SetVisible(bool visible) {
    if (std::exchange(isVisible, visible) == visible) return;
    if (DisabledMesh) DisabledMesh->SetEnabled(visible);
    if (!DisableChildObjects) return;
    // Walks a copy, since switching a child could run code that changes the list of children.
    for (SceneObject* child : std::vector(GetObject().Children())) child->SetActive(visible);
}
