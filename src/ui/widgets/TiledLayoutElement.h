#pragma once

#include "engine/ui/LayoutElement.h"

// When it is flexible, it asks for what its siblings leave of the parent, rounded up to whole tiles.
class TiledLayoutElement : public LayoutElement {
    OBJECT(TiledLayoutElement, LayoutElement)
public:
    float Min(Axis axis) const override;

private:
    Ref<Frame> parent;
    float tileSize = 30, totalSiblingSize = 30;

    mutable float lastKnownSize = 0;  // serves while the parent has no width
};
