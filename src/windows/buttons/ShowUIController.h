#pragma once

#include "core/data/TypeSerialized.h"
#include "engine/scene/Component.h"

namespace Engine {
class Button;
}
class ItemData;

// Makes a button open the window of a class: "showUIController": { "button": "#", "Target": "ShopWindow" }, or the bank
// at the page of an item: { "button": "#", "Target": "UIBank", "BankPage": true, "ItemID": "gems" }.
// Without a button it waits for a call of ShowInterface, such as that of an OnTapListener.
class ShowUIController : public Component {
    OBJECT(ShowUIController, Component)
public:
    void ShowInterface();

    void OnWake() override;

private:
    Ref<Button> button;
    TypeSerialized Target;
    bool BankPage = false;
    Ref<ItemData> ItemID;
};
