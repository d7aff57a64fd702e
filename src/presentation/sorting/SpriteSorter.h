#pragma once

#include "presentation/sorting/DepthSorter.h"

namespace Engine {
class SpriteRenderer;
}

// Sorts the sprite renderers at and below its object, in every frame, by their depth from that object.
class SpriteSorter : public DepthSorter {
    OBJECT(SpriteSorter, DepthSorter)
public:
    void OnChildrenChanged() override { Collect(); }

private:
    Routine Sort() override;
    void Collect();

    std::vector<Ref<SpriteRenderer>> Renderers;
};
