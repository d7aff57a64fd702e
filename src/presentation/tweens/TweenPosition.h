/*
 * Declares a frame tween that adds only the Read and Write overrides for a position.
 */
#pragma once

#include "presentation/tweens/FrameTween.h"

// The anchored position.
class TweenPosition : public FrameTween {
    OBJECT(TweenPosition, FrameTween)

    Vector2 Read(const Frame& frame) const override;
    void Write(Frame& frame, Vector2 value) const override;
};
