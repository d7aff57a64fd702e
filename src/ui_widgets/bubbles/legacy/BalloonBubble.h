#pragma once

#include "camera/bubbles/Bubble.h"

namespace Engine {
class Sprite;
class SpriteRenderer;
}

// Rises for as long as it exists. Today's game doesn't use it.
class BalloonBubble : public Bubble {
    OBJECT(BalloonBubble, Bubble)
public:
    // From the ground, with any one of its pictures.
    void Reset();
    void StopBaloon() { Destroy(this); }

private:
    Routine Rise();

    std::vector<Ref<Sprite>> sprite;
    Ref<SpriteRenderer> image;

    RoutineHandle rising;
};
