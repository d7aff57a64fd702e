#pragma once

#include "engine/scene/Component.h"

class ItemData;
class Player;
class ResourceIndicator;

// Keeps a counter of its own window at what the local player holds of an item; pieces still fly to the main display's.
class HeldCount : public Component {
    OBJECT(HeldCount, Component)
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnItemsUpdated(Player& player, int id, double difference);

    Ref<ItemData> item;
    Ref<ResourceIndicator> indicator;
};
