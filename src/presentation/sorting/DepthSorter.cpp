/*
 * Polls once a frame for a main camera, then stores its reversed, scaled direction for OrderOf.
 */
#include "presentation/sorting/DepthSorter.h"

#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"

FIELDS(DepthSorter)

static constexpr float OrdersPerUnit = 1000;

Routine DepthSorter::WaitForCamera() {
    while (!Camera::Main()) co_await NextFrame();
    // With forward (0, 0, 1), an offset of z 2 yields order -2000.
    towardViewer = -OrdersPerUnit * Camera::Main()->GetObject().Forward();
}
