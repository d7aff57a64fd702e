#pragma once

#include "quests/orders/QuestInfo.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
class Image;
class Sprite;
class Text;
}
class GUIList;

// One order among the others: where it goes and what it pays. One that was discarded shows only the time until the
// next.
class BoardCard : public GUIItem {
    OBJECT(BoardCard, GUIItem)
public:
    using GUIItem::Init;
    // The pay is shown as many times the promised one as its board will raise it.
    void Init(const SharedOrder& order, float payFactor, Sprite* destination, Callback<int> onTap);
    void SetChosen(bool value);
    void SetReady(bool value);
    void ShowTimeLeft(std::string_view time);

    void OnWake() override;

private:
    void OnTap() { onTap(index); }

    Ref<Button> button;
    Ref<SceneObject> offer, waiting, chosen, ready;
    Ref<Image> picture;
    Ref<GUIList> rewards;
    Ref<Text> timeLeft;

    Callback<int> onTap;
};
