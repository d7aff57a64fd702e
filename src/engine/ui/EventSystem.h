#pragma once

#include "engine/ui/PointerEvent.h"

namespace Engine {

struct Touch;

// Turns fingers into pointer events. Without a running one, nothing in the interface is touched.
class EventSystem : public Component {
    OBJECT(EventSystem, Component)
public:
    // Null when none runs.
    static EventSystem* Current();
    // The frame's turn.
    static void Update();

    // What all raycasters find, the topmost first.
    void RaycastAll(Vector2 position, std::vector<RaycastResult>& results);
    // The topmost, or null.
    SceneObject* ObjectAt(Vector2 position);
    // How far a finger moves before it drags, in pixels.
    float DragThreshold() const;

    // Before anybody handles it; also when it hits nothing.
    static inline Event<const PointerEvent&> OnPress;
    // Before the clicked object handles it: that may hide or destroy it.
    static inline Event<const SceneObject&> OnClick;

    void OnEnable() override;
    void OnDisable() override;

private:
    struct Finger {
        PointerEvent event;
        Ref<SceneObject> clicked, hovered;
    };

    void Follow(const Touch& touch);
    void Locate(Finger& finger);
    void Press(Finger& finger);
    void Drag(Finger& finger);
    void Release(Finger& finger);
    void Hover(Finger& finger, SceneObject* object);
    void CancelAll();

    float dragThreshold = 10;  // at 160 dots per inch

    std::vector<Finger> fingers;
    std::vector<RaycastResult> hits, ofOne;
    bool interrupted = false;
};

}
