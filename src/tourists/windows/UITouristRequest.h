#pragma once

#include "tourists/tourists/EntityTourist.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
}

// What a tourist wishes to see, and whether there is room. A tap sends him there, or leads the player to what is in
// the way. Without a request it sends him home.
class UITouristRequest : public GUIItem {
    OBJECT(UITouristRequest, GUIItem)
public:
    using GUIItem::Init;
    void Init(EntityTourist& tourist, const EntityTourist::Request* request);

private:
    void ShowWish(EntityTourist& tourist, const EntityTourist::Request& request);
    void OnTap(Callback<> action);

    Ref<Button> button;
    Ref<Image> buttonImage;
    Color inactiveColor, leaveColor;
    Ref<Text> text;
    Ref<Image> icon;
    Ref<Text> capacityText;
    Ref<SceneObject> tick;
};
