#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class BoxCollider;
}

// Who walks is smaller than a finger, and gone when it comes down. While a pointer, a bubble or a wish draws the
// player to him, his box has room for one.
class FingerRoom : public Component {
    OBJECT(FingerRoom, Component)
public:
    void OnWake() override;
    void OnLateFrame() override;

private:
    float Wanted() const;
    bool HasBubble() const;
    bool IsAsking() const;

    Ref<BoxCollider> box;
    Vector3 ownSize{};
};
