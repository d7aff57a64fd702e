#pragma once

#include "quests/lines/QuestActions.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Text;
}

// What is to be done, how far it is, and a button that shows the player where. Its own tap tells more about it.
class QuestLine : public GUIItem {
    OBJECT(QuestLine, GUIItem)
public:
    using GUIItem::Init;
    void Init(const QuestActions::Objective& objective);
    void SetActiveDivider(bool active);

private:
    Ref<Image> itemImage, okImage;
    Ref<Text> itemDescription, itemProgress;
    Ref<Button> infoButton, hintButton;
    Ref<SceneObject> divider;
};
