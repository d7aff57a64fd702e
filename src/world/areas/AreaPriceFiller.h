#pragma once

#include "engine/scene/Component.h"

class AreaInfoByOrder;
class ItemData;

// An aid for authors, which the game never calls: it changes the currencies of a whole table of prices.
class AreaPriceFiller : public Component {
    OBJECT(AreaPriceFiller, Component)
public:
    // The first item of each row's price and reward takes these kinds. A row without one is an error, and ends it.
    void Fill();

private:
    Ref<AreaInfoByOrder> areaController;
    Ref<ItemData> price, reward;
};
