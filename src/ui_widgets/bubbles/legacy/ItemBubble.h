#pragma once

#include "camera/bubbles/BubbleText.h"
#include "engine/object/Listening.h"

namespace Engine {
class Image;
class Sprite;
}

// An icon and a number that last as long as a drag, and then take their group along. Today's game doesn't use it.
class ItemBubble : public BubbleText {
    OBJECT(ItemBubble, BubbleText)
public:
    using BubbleText::Set;
    // For a drag on the map.
    void Set(float bonus, Sprite* sprite);
    // For the drag of an item's tile.
    void SetReciept(int count, Sprite* sprite);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnDragEnd();

    Ref<Image> icon;
    Ref<SceneObject> panesTransform;
    Listening drag{this};
};
