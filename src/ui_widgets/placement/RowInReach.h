#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Anchors.h"

namespace Engine {
class Camera;
}
class BubbleGroup;
class IMapObject;

// Keeps the bubbles of its object's group where a finger can get at them. Without room above their map object they
// stand below it, and they stop at the screen's margins and keep clear of the guide's panel.
class RowInReach : public Component {
    OBJECT(RowInReach, Component)
public:
    // The margins are in units of the interface.
    void Init(IMapObject& object, Margins screenMargins);

    // The object that is being placed, and its row over it, in pixels; nothing without one.
    static Rect Covered();

    void OnLateFrame() override;

private:
    // All in pixels.
    Rect Room() const;
    Rect RowOnScreen(const Camera& camera) const;
    float FootOnScreen(const Camera& camera) const;

    static inline Ref<RowInReach> newest;

    Ref<BubbleGroup> row;
    Ref<IMapObject> mapObject;
    Margins margins;
};
