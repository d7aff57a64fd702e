#pragma once

#include "camera/bubbles/BubbleIcon.h"

// Shows a progress from 0 to 1: an image by its fill, a sprite renderer by its width, of one unit when full.
class BubbleFill : public BubbleIcon {
    OBJECT(BubbleFill, BubbleIcon)
public:
    using BubbleIcon::Set;
    void Set(Sprite* sprite, float progress);
    void Set(float progress);
};
