/*
 * Divides the pointer's position by the screen's size and casts a camera's ray through that point.
 */
#include "core/geometry/ExCamera.h"

#include "engine/draw/Camera.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"

Vector2 ExCamera::MouseViewport() { return Input::PointerPosition() / Vector2(Screen::Size()); }

Ray ExCamera::MouseRay(const Camera& camera) { return camera.ViewportToRay(MouseViewport()); }
