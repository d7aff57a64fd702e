/*
 * A list row whose Init takes all it shows, along with what its button does.
 */
#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Sprite;
}

// An offer on the stand-in's wall.
class StandInOffer : public GUIItem {
    OBJECT(StandInOffer, GUIItem)
public:
    using GUIItem::Init;
    // The using above keeps the base's Init() visible beside this overload.
    void Init(Sprite* picture, const std::string& title, int gems, bool isDone, Callback<> onDo);

private:
    Ref<Image> icon;
    Ref<Text> name, reward;
    Ref<Button> button;
    Ref<SceneObject> done;
};
