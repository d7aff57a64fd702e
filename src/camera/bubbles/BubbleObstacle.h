#pragma once

#include "engine/scene/Component.h"

// On a widget that always lies over the map: it would take the eye and the finger from a bubble behind it, so bubbles
// make way for it; and for one another.
class BubbleObstacle : public Component {
    OBJECT(BubbleObstacle, Component)
public:
    // In pixels: the shortest way for a bubble to a place on the screen that is free of all of them, and of the middles
    // of those bubbles that have asked before in this frame. In a crowd they cover each other. Nothing when the widgets
    // can't be avoided within its reach on both axes.
    static Vector2 WayAround(const Rect& bubble, Vector2 reach);

    void OnEnable() override { shown.push_back(this); }
    void OnDisable() override { std::erase(shown, this); }

private:
    static void BeginFrame();

    static inline std::vector<Ref<BubbleObstacle>> shown;
    // As they are in this frame.
    static inline std::vector<Rect> widgets, bubbles;
    static inline std::optional<uint64_t> frame;
};
