#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

// While it is in the scene, the rewards of the rooms come in a gift box.
class RoomRewardDrop : public Component {
    OBJECT(RoomRewardDrop, Component)
public:
    void ShowLootbox(const ItemList& reward, Callback<> onCollected);

    void OnWake() override;
    void OnDestroy() override;
};
