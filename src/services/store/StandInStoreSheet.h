#pragma once

#include "core/data/SoundId.h"
#include "ui/windows/StandInSheet.h"

namespace Engine {
class Text;
}
class GUIList;
class VirtualGood;

// Where the stand-in store asks the player.
class StandInStoreSheet : public StandInSheet {
    OBJECT(StandInStoreSheet, StandInSheet)
public:
    // In place of a question that is still open.
    void Ask(const VirtualGood& good, std::string_view priceText, Callback<> onAgreed);
    void Close() override;

private:
    void ShowGoods(const VirtualGood& good);
    void Agree();

    Ref<SceneObject> body, picturePlace;
    Ref<GUIList> goods;
    Ref<Text> boosters, price;
    SoundId openSound, buySound;

    Ref<SceneObject> picture;
    Callback<> agreed;
};
