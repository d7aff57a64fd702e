#pragma once

#include "engine/object/Callback.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Sprite;
}

// A waiting place of a production queue, or the offer of one more.
class TaskItem : public GUIItem {
    OBJECT(TaskItem, GUIItem)
public:
    using GUIItem::Init;
    // Without a picture the place is free.
    void Init(Sprite* sprite);
    void Init(Callback<> onClick, int price);

private:
    void Show(Sprite* sprite, bool forSale);

    Ref<Text> emptyText, priceText;
    Ref<Image> image;
    Ref<Button> OpenClotButton;
};
