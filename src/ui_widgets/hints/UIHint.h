#pragma once

#include "ui/windows/WindowBase.h"

namespace Engine {
class Frame;
}

// A small window with an arrow, beside what the player pressed and towards the middle of the screen. The press that
// opened it leaves it open; the next full tap, anywhere, closes it.
class UIHint : public WindowBase {
    OBJECT(UIHint, WindowBase)
public:
    // In pixels. The body stands beside one of the two points.
    void SetPosition(Vector2 tapPoint) { SetPosition(tapPoint, tapPoint); }
    void SetPosition(Vector2 leftPoint, Vector2 rightPoint);

    void OnWake() override;
    void OnFrame() override;

protected:
    // Places it at a widget or an object of the world; without one, at the finger.
    virtual void OnInit(SceneObject* tapTarget);

private:
    enum class PressPhase { InitHolding, InitRelease, SecondHolding, SecondRelease };

    void OnScreenResized();
    void UpdateArrow();

    Ref<Frame> hintTransform, arrow;
    Vector2 cursorOffset{8, 8};
    // Where the arrow stands on either side of the body, from the body's pivot. It is mirrored along its own y.
    Vector2 left{-2.5f, 22.8f}, right{0, 22.8f};
    Vector2 pivotBounds{0, 1};  // of the body's vertical pivot

    PressPhase isPressed = PressPhase::InitHolding;
};
