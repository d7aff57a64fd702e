#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
class SpriteRenderer;
}

// A piece of an area's border. Its members tell how it is laid out; nothing changes it afterwards.
class AreaBorderBase : public Component {
    OBJECT(AreaBorderBase, Component)
public:
    enum class Side { North, East, South, West };
    enum class Arrange { NotChanged, Stretch, Fit, Upscale };

    Ref<SpriteRenderer> Renderer;
    Arrange ArrangeType = Arrange::NotChanged;

protected:
    AreaBorderBase() = default;
};
ENUM(AreaBorderBase::Side, North, East, South, West)
ENUM(AreaBorderBase::Arrange, NotChanged, Stretch, Fit, Upscale)

// Placed by hand.
class AreaBorderBillboard : public AreaBorderBase {
    OBJECT(AreaBorderBillboard, AreaBorderBase)
public:
    struct Variant {
        RECORD(Variant)
        Ref<Engine::Sprite> Sprite;
        float SizeMin = 0.4f, SizeMax = 2, Scale = 1;
        bool RandomizeSide = true;
        float PositionRandomOffset = 0.2f;
    };

    std::vector<Variant> Variants;  // nothing reads it
};

// Stands upright along its side, so its pictures are drawn as seen straight on, with the pivot in the middle below.
class AreaBorderFence : public AreaBorderBase {
    OBJECT(AreaBorderFence, AreaBorderBase)
public:
    Ref<Sprite> FenceFront, FenceBack;  // for the sides toward the camera, and the far ones
    float Gap = 1.5f;                   // the length that a piece should have

    // Stretch makes it that long; Fit and Upscale keep its proportions, and Upscale never shrinks it.
    void Span(Side side, Vector3 from, Vector3 to);
};
