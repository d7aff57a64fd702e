#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class SpriteRenderer;
}

// Throws its object about like a particle. With a Life the object fades in its last quarter and is destroyed; without
// one it stays where it comes to rest.
class ObjectParticle : public Component {
    OBJECT(ObjectParticle, Component)
public:
    float Life = 0;
    Vector3 AngleSpeed;
    Vector3 Speed;  // in the parent's space
    Vector3 Gravity;
    Vector3 Drag{1};  // multiplies the speed in each frame
    bool UseBounce = false;
    Vector3 BounseKoef{0.9f, -0.5f, 0.9f};
    float FloorLevel = 0;

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;

private:
    bool Bounce();
    void Fade();

    std::vector<Ref<SpriteRenderer>> sprites;
    float age = 0;
};
