#pragma once

#include "engine/scene/Component.h"

// Authored trees name it; it does nothing.
class TutorialPrefabUIFestivalAction : public Component {
    OBJECT(TutorialPrefabUIFestivalAction, Component)
};
