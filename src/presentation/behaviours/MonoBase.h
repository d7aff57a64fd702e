#pragma once

#include "engine/scene/Component.h"

// Hosts routines for code that is no component itself.
class MonoBase : public Component {
    OBJECT(MonoBase, Component)
};
