/*
 * Declares a frame tween that adds only overrides for the size delta.
 */
#pragma once

#include "presentation/tweens/FrameTween.h"

// The size delta.
class TweenSize : public FrameTween {
    OBJECT(TweenSize, FrameTween)

    Vector2 Read(const Frame& frame) const override;
    void Write(Frame& frame, Vector2 value) const override;
};
