#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Renderer;
class SortingGroup;
}

// Hands a number that clips can key to the renderer and the sorting group of its object, as their order.
class AnimatableSortingOrder : public Component {
    OBJECT(AnimatableSortingOrder, Component)
public:
    float sortingLayer = 0;  // the order, despite its name; it begins as the group's, else the renderer's

    void OnWake() override;
    void OnLateFrame() override;

private:
    Ref<Renderer> renderer;
    Ref<SortingGroup> group;
};
