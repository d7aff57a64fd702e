#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Image;
}

// For large pictures with much clear space around them: only what the sprite covers is drawn.
class TightImage : public Component {
    OBJECT(TightImage, Component)
public:
    void OnEnable() override;

private:
    Ref<Image> spriteHolder;
};
