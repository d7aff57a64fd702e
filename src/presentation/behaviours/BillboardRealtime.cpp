/*
 * Checks after each frame whether the camera's rotation, the object's placement or NullifyZ has
 * changed, and turns the object only then.
 */
#include "presentation/behaviours/BillboardRealtime.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "presentation/behaviours/Billboard.h"

FIELDS(BillboardRealtime, NullifyZ)

void BillboardRealtime::OnLateFrame() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    auto present = [&] { return Situation(camera->GetObject().Rotation(), GetObject().PlacementVersion(), NullifyZ); };
    if (turnedFor == present()) return;
    Billboard::ApplyBillboardRotation(GetObject(), camera, {.nullifyZ = NullifyZ});
    // Read again after turning, because the turn itself changes the placement; the value from
    // before would not match in the next frame.
    turnedFor = present();
}
