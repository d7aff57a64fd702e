#pragma once

#include "ui_widgets/dialogs/parts/UIDialogPart.h"

namespace Engine {
class Text;
}
class GUIList;

// A message over a list of item tiles: plain ones, or those that offer to buy what is missing.
class UIDialogItems : public UIDialogPart {
    OBJECT(UIDialogItems, UIDialogPart)
public:
    void Init(UIDialog& dialog, const Element& record) override;

private:
    void AddBuyTile(const Item& item);

    Ref<Text> Message;
    Ref<GUIList> Items;
};
