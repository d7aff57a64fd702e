#pragma once

#include "engine/scene/Component.h"

// On a widget that always lies over the map: it would take the eye and the finger from a bubble behind it, so bubbles
// make way for it.
class BubbleObstacle : public Component {
    OBJECT(BubbleObstacle, Component)
public:
    // In pixels, as they are in this frame.
    static const std::vector<Rect>& Places();

    void OnEnable() override { shown.push_back(this); }
    void OnDisable() override { std::erase(shown, this); }

private:
    static inline std::vector<Ref<BubbleObstacle>> shown;
};
