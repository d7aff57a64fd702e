#pragma once

#include "presentation/tweens/FrameTween.h"

// The pivot, and with it both anchors.
class TweenAnchor : public FrameTween {
    OBJECT(TweenAnchor, FrameTween)

    Vector2 Read(const Frame& frame) const override;
    void Write(Frame& frame, Vector2 value) const override;
};
