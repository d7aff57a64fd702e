#pragma once

#include "engine/scene/Component.h"

class TweenScaleMulti;

// How an object appears or vanishes through a row of widths and heights. Where a shown object has a billboard at or
// below it, that one is scaled, around its own size and flat as it is; else the object itself, around 1, and as deep
// as wide.
class Pop {
public:
    static constexpr float Time = 0.3f;
    static constexpr std::array<Vector2, 4> Sizes{{{0.2f, 0.2f}, {1.1f, 0.8f}, {0.95f, 1.1f}, {1, 1}}};

    explicit Pop(SceneObject& target);

    SceneObject& Scaled() const { return *scaled; }
    // Null without sizes.
    TweenScaleMulti* Begin(float time = Time, std::span<const Vector2> sizes = Sizes) const;

private:
    SceneObject* scaled;
    bool isFlat = false;
};
