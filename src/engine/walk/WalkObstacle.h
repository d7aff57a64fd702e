#pragma once

#include "engine/scene/Component.h"

namespace Engine {

// A box that moves with its object, and cuts a hole into every walking surface while it is active and enabled.
// Turned, it cuts the box along the world's axes that holds it.
class WalkObstacle : public Component {
    OBJECT(WalkObstacle, Component)
public:
    Vector3 center, size{1};

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class WalkSurface;

    // Tells the surfaces of those that have moved or changed since the last call.
    static void FollowAll();
    static std::vector<RectInt> AllCuts();
    void SetCut(RectInt cells);

    static inline std::vector<WalkObstacle*> obstacles;
    static inline Event<RectInt> OnCutChanged;

    RectInt cut;
    // What the cut was worked out from.
    std::optional<uint32_t> placement;
    Bounds box;
};

}
