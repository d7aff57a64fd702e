#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
class SpriteRenderer;
}

// Gives one picture to several renderers; for clips and callbacks.
class SpriteSetter : public Component {
    OBJECT(SpriteSetter, Component)
public:
    void Set(Sprite* sprite);

private:
    std::vector<Ref<SpriteRenderer>> sprites;
};
