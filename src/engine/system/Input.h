#pragma once

namespace Engine {

// Positions are pixels from the lower left corner.
struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended };
    int finger = 0;
    Phase phase = Phase::Began;
    Vector2 position, delta;
    double lastMoved = 0;
    bool isSwipe = false;  // it was ignored at first, and is no tap
};

// The fingers as this frame sees them. The left mouse button is a finger too.
namespace Input {

// In the order in which they came down; one that lifted is listed for one more frame. One that is lost, because nobody
// will ever tell of its end, is gone at once: it has tapped nothing.
std::span<const Touch> Touches();

// The primary pointer: the finger that came down while no other was.
bool PointerWentDown();
bool PointerHeld();
bool PointerWentUp();
Vector2 PointerPosition();
// From where the last frame saw it, over all that was reported since, to its position. A quick finger is told of more
// often than the game draws.
std::span<const Vector2> PointerWay();

// Nobody after this sees the finger, until it comes down anew, or has moved that far: then it comes down where it did.
void Ignore(int finger, float distance = INFINITY);

bool BackWentDown();
// The same, and nobody after this sees the key: for what covers the whole game, and asks in FrameLoop::OnInput.
bool TakeBack();
// Notches of a mouse wheel in this frame, positive away from the player.
float Wheel();
// Typed in this frame, as UTF-8; "\b" erases and "\n" confirms.
std::string_view TypedText();

// What the window, a script or a test reports. It shows from the next frame on; a press and its release never
// show in the same one.
void Press(Vector2 position, int finger = 0);
void Move(Vector2 position, int finger = 0);
void Release(int finger = 0);
// The window hears no more of any finger.
void LoseFingers();
void PressBack();
void TurnWheel(float notches);
void TypeText(std::string_view text);
// As one line, of which nothing erases or confirms.
void PasteText(std::string_view text);

// For the frame.
void BeginFrame();

}

}
