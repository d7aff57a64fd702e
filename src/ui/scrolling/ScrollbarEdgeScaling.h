#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class ScrollView;
}

// Shrinks its object away as it nears the left or right edge of a scroll view.
class ScrollbarEdgeScaling : public Component {
    OBJECT(ScrollbarEdgeScaling, Component)
public:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Apply();

    Ref<ScrollView> Owner;  // the nearest above, unless one is named
    Vector2 Edge{0, 10};    // the distances from the edge at which it is gone, and at which it begins to shrink
    Vector2 ScalingAxes{1, 1};
    Vector3 initScale{0};  // the object's own, unless one is written
};
