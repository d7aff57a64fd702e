#pragma once

#include "engine/scene/Component.h"

// Where no road may be laid, since something stands there that is no entity.
class RoadlessGround : public Component {
    OBJECT(RoadlessGround, Component)
public:
    static bool Covers(Vector3 point);

private:
    void OnEnable() override { existing.push_back(this); }
    void OnDisable() override { std::erase(existing, Ref(this)); }

    static inline std::vector<Ref<RoadlessGround>> existing;

    std::vector<Rect> areas;  // in the world's x and z
};
