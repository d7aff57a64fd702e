#pragma once

// Fingers on the world, for tests whose scene has the game's camera and an event system. Points are the world's, as
// they are seen when the gesture begins. Each function runs the frames that it takes.
namespace WorldTouches {

Vector2 ScreenPoint(Vector3 point);
// Puts the point in the middle of the screen, and ends the opening zoom and whatever else moves the camera.
void LookAt(Vector3 point);

void Tap(Vector3 point);
void Drag(Vector3 from, Vector3 to, double seconds = 0.4);
// The fingers end that many times as far apart as they began: above 1 zooms in. They move until they lift.
void Pinch(Vector3 centre, float factor, double seconds = 0.3);

// How long a finger rests on what it picks up.
constexpr float LongPressSeconds = 2.2f;

// The steps of a gesture, such as a long press that goes on into a drag.
void Press(Vector3 point, double holdSeconds = 0);
void MoveTo(Vector3 point, double seconds = 0.2);
void Release();

}
