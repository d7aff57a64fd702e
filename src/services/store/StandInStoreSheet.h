#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"

namespace Engine {
class Text;
}
class GUIList;
class VirtualGood;

// Where the stand-in store asks the player. Like a real store's it covers the game and is none of its windows: no
// lesson blocks it, and nothing but the player closes it.
class StandInStoreSheet : public Component {
    OBJECT(StandInStoreSheet, Component)
public:
    // In place of a question that is still open.
    void Ask(const VirtualGood& good, std::string_view priceText, Callback<> onAgreed);

private:
    void ShowGoods(const VirtualGood& good);
    void Agree();
    void Close();
    void CloseAtBackKey();

    Ref<SceneObject> body, picturePlace;
    Ref<GUIList> goods;
    Ref<Text> boosters, price;
    SoundId openSound, buySound;

    Ref<SceneObject> picture;
    Callback<> agreed;
};
