#pragma once

#include "camera/bubbles/Bubble.h"
#include "state/items/Item.h"
#include "world/map/IClickable.h"

namespace Engine {
class SpriteRenderer;
class Text;
}
class Player;

// How much the player has of what is needed. Today's game doesn't use it.
class ItemProgressBubble : public Bubble, public IClickable {
    OBJECT(ItemProgressBubble, Bubble)
public:
    void Init(Item needed, Callback<> tapAction);
    void Refresh();
    void OnTap() override { onTap(); }

    void OnEnable() override;
    void OnDisable() override;

private:
    void Follow();
    void OnItemChanged(Player&, int itemId, double);

    Ref<Text> CountText;
    Ref<SpriteRenderer> ItemImage;

    Item myItem;
    Callback<> onTap;
};
