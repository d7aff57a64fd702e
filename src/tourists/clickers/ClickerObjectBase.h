#pragma once

#include "engine/scene/Spawned.h"

// The base of the small things on the map that are collected by a tap.
class ClickerObjectBase : public Component {
    OBJECT(ClickerObjectBase, Component)
public:
    // Plays an effect of the pool "particles", to which it returns by itself. None for an unknown name.
    static Spawned<> PlayPuff(Vector3 position, std::string_view effectName = "Puff");
};
