#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class BoxCollider;
}

// Who walks is smaller than a finger, and gone when it comes down. While a pointer or a bubble draws the player's eye
// to him, his box has room for one.
class FingerRoom : public Component {
    OBJECT(FingerRoom, Component)
public:
    void OnWake() override;
    void OnLateFrame() override;

private:
    float Wanted() const;

    Ref<BoxCollider> box;
    Vector3 ownSize{};
};
