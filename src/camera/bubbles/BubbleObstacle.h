#pragma once

#include "engine/scene/Component.h"

// On a widget that always lies over the map: it would take the eye and the finger from a bubble behind it, so bubbles
// make way for it.
class BubbleObstacle : public Component {
    OBJECT(BubbleObstacle, Component)
public:
    // In pixels: the shortest way for a bubble to a place on the screen that is free of all of them. Nothing when that
    // is farther than its reach on either axis.
    static Vector2 WayAround(const Rect& bubble, Vector2 reach);

    void OnEnable() override { shown.push_back(this); }
    void OnDisable() override { std::erase(shown, this); }

private:
    // As they are in this frame.
    static const std::vector<Rect>& Places();

    static inline std::vector<Ref<BubbleObstacle>> shown;
};
