#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}
class BubbleIcon;
class BubbleNode;

// Tells over its building that an achievement can be claimed, by the medal of the highest rung.
class AchievementBubble : public Component {
    OBJECT(AchievementBubble, Component)
public:
    void Refresh(int rung);
    void Reset() { Refresh(2); }

    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<Ref<Sprite>> levelSprites{3};  // one for each rung
    Ref<BubbleNode> bubbleNode;                // the object's own, unless one is named

    int currentShownLevel = -1;
    Ref<BubbleIcon> bubble;
};
