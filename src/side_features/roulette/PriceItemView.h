#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

namespace Engine {
class Text;
}
class ClickableItemPrefab;
class ItemData;

// A price beside what the player has of it.
class PriceItemView : public Component {
    OBJECT(PriceItemView, Component)
public:
    Event<> ItemCountUpdate;

    void Init(const Item& price);
    void Refresh();
    // The price is left out when it is 1.
    static std::string Label(double amount, double price);

private:
    Ref<ClickableItemPrefab> priceItem;
    Ref<Engine::Text> textX;  // the amount

    Ref<ItemData> _priceItem;
    double _price = 0;
};
