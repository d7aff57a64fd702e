#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Anchors.h"

namespace Engine {
class Frame;
}
class UIBubbleController;

// Moves a frame, whose parent covers the screen, into the slot of the window that was shown last, and home when any
// window with slots is hidden.
class BubbleTargetViewController : public Component {
    OBJECT(BubbleTargetViewController, Component)
public:
    void SetPosition();

    void OnWake() override;

private:
    struct Place {
        static Place Of(const Frame& frame);
        void Put(Frame& frame) const;

        Anchors anchors;
        Vector2 pivot, position, size;
    };

    void OnScreenShown(UIBubbleController& controller);
    void OnScreenHidden();

    Ref<Frame> bubble;
    std::vector<Ref<SceneObject>> companions;  // shown only while it is at home

    Place home{};
    Ref<UIBubbleController> uiBubbleController;
};
