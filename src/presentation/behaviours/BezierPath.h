#pragma once

#include "engine/scene/Component.h"

// The way of a unit or a vehicle. Where data names no nodes, they are the object's children.
class BezierPath : public Component {
    OBJECT(BezierPath, Component)
public:
    std::vector<Ref<SceneObject>> Nodes;

    int Count() const { return int(Nodes.size()); }
    // In the world.
    Vector3 operator[](int index) const;
    std::vector<Ref<SceneObject>> ReverseNodes() const { return {Nodes.rbegin(), Nodes.rend()}; }

    void OnLoaded() override;
};
