#pragma once

#include "engine/scene/Component.h"

// How windows show the character whose template this is on.
class UnitAppearanceConfig : public Component {
    OBJECT(UnitAppearanceConfig, Component)
public:
    float Height = 1;                   // so many units of the world fill the holder
    bool IsInvertedHorizontal = false;  // it isn't mirrored to look to the right
};
