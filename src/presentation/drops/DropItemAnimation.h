#pragma once

#include "presentation/drops/DropAnimation.h"

namespace Engine {
class SpriteRenderer;
}

// An item's picture hops out of its source, bounces and puffs, and then goes to its counter in up to five streams.
// Those are played as Normal changes, so a rule that names this must not accept that type.
class DropItemAnimation : public DropAnimation {
    OBJECT(DropItemAnimation, DropAnimation)
public:
    void Play(ItemData* kind, double count, DisplayType, SceneObject* start, SceneObject*, ResourceIndicator*) override;

private:
    Routine Run(int itemId, double amount);
    Routine Hop(Vector3 baseScale);

    Ref<SpriteRenderer> Image;
    bool fixedSize = false;
    float defaultItemSize = 1;
    double countScaleDivider = 15;  // the amount that is shown in the default size
};
