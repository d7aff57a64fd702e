#pragma once

#include "engine/scene/Component.h"

// Beside a bubble without a ground of its own: a tap on it is meant for what is seen behind it, and only where that is
// nothing for whoever carries the bubble.
class BareBubble : public Component {
    OBJECT(BareBubble, Component)
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void PassTapOn(SceneObject*& tapped, bool isLongPress);
};
