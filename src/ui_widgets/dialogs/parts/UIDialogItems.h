#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Text;
}
class BuyItemPrefab;
class GUIList;

// A message over a list of item tiles: plain ones, or those that offer to buy what is missing.
class UIDialogItems : public UIDialogPart {
    OBJECT(UIDialogItems, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;

private:
    BuyItemPrefab& AddBuyTile(const Item& item);

    Ref<Text> Message;
    Ref<GUIList> Items;
    Ref<SceneObject> buttonRoom;  // below the tiles, where the buttons of what is missing hang
};
