#include "camera/UprightZoom.h"

#include "camera/ZoomingCamera.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"

FIELDS(UprightZoom, normalLevel)

void UprightZoom::OnWake() {
    if (Screen::IsPortrait())
        GetComponent<ZoomingCamera>()->SetZoomValue(ZoomingCamera::ZoomLevel::Normal, normalLevel);
}
