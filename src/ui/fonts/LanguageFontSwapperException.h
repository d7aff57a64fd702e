#pragma once

#include "engine/scene/Component.h"

// Marks texts that a LanguageFontSwapper passes over when it gathers its targets.
class LanguageFontSwapperException : public Component {
    OBJECT(LanguageFontSwapperException, Component)
public:
    bool ThisObjectOnly = false;  // else its whole tree
};
