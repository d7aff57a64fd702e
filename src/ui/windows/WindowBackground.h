#pragma once

#include "engine/ui/EventSystem.h"

namespace Engine {
class Image;
}
class ShowHidePanel;
class WindowBase;

// The one background of all windows: it lies directly below a window, dims what is behind that, and closes it at a tap.
// Without one in the scene the static functions do nothing.
class WindowBackground : public TapsOnceSeen, public IClickHandler {
    OBJECT(WindowBackground, TapsOnceSeen)
public:
    enum class Mode {
        Transparent = 0,
        Solid = 1,
        Vignette = 2,
        Clickable = 4,
        SolidClickable = Solid | Clickable,
        VignetteClickable = Vignette | Clickable,
        StripesShadow = 32
    };

    static WindowBackground* Instance() { return instance; }
    // With the place on the screen, after the window has closed.
    using MapClickHandler = Event<Vector2>;
    static inline MapClickHandler OnClick;

    static void Show(WindowBase* window, Mode mode = Mode::SolidClickable);
    // These two leave it where it is.
    static void Show(Mode mode) { Show(nullptr, mode); }
    static void Hide() { Show(Mode::Transparent); }
    // Whether nothing behind that window can be touched while it is open.
    static bool Dims(const WindowBase& window);
    // Takes the place and the mode that the open windows ask for.
    static void FollowOpenWindows();
    // The window has come by itself: a tap of the next moment was meant for what it covers, and would close it unseen.
    static void AwaitLook(const WindowBase& window);

    Mode GetMode() const { return mode; }
    void SetMode(SceneObject* target, Mode value = Mode::SolidClickable);

    void OnWake() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    void MoveBelow(const SceneObject& target);

    static inline Ref<WindowBackground> instance;

    Ref<ShowHidePanel> solidBackground, vignetteBackground, stripesBackground;
    Ref<Image> clickArea;
    float speed = 1;

    Mode mode = Mode::Transparent;
};
FLAGS(WindowBackground::Mode)
