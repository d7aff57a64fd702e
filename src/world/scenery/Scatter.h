#pragma once

#include "engine/draw/Renderer.h"

namespace Engine {
class ParticleRandom;
class Sprite;
}

// Strews pictures over the ground when it starts: woods, stones, flowers. They face the camera, take no taps and no
// cells, and stand in the same places in every run. Rectangles lie in its object's x and z.
class Scatter : public Component {
    OBJECT(Scatter, Component)
private:
    void OnStart() override;
    bool IsCleared(Vector2 point) const;
    void Plant(Vector2 point, ParticleRandom& random);

    Rect area;
    std::vector<Rect> clearings;
    float spacing = 4;                 // the side of the squares that get one picture each
    std::vector<Ref<Sprite>> sprites;  // one that is listed twice is twice as common
    Vector2 sizes{0.85f, 1.15f};       // the least and the greatest scale
    std::vector<Color> tints;          // one of them for each picture
    SortingLayer sortingLayer = SortingLayer::Default;
    int sortingOrder = 0;
    int seed = 0;
};
