#include "camera/GraphicRaycasterRestricted.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"

FIELDS(GraphicRaycasterRestricted)

void GraphicRaycasterRestricted::Raycast(const PointerEvent& pointer, std::vector<RaycastResult>& results) {
    Base::Raycast(pointer, results);
    if (results.empty()) return OnEmptyRaycast(pointer);
    OnRaycast(results, pointer);

    // A blocked touch must not fall through to the world. The camera's object takes it and does nothing with it;
    // it lies below all others, since another canvas may hold something that is allowed.
    if (GameCamera* camera = GameCamera::Instance(); camera && results.empty())
        results.push_back(
            {.object = &camera->GetObject(), .raycaster = this, .cameraDepth = std::numeric_limits<float>::lowest()});
}
