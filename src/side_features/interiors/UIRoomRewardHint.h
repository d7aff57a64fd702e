#pragma once

#include "engine/scene/Component.h"
#include "state/items/Item.h"

class GUIList;

// What a mark on the way will bring. The next touch that ends puts it away.
class UIRoomRewardHint : public Component {
    OBJECT(UIRoomRewardHint, Component)
public:
    void Init(const ItemList* reward, const SceneObject* target);
    void Hide() { GetObject().SetActive(false); }

    void OnFrame() override;

private:
    Ref<GUIList> rewardItems;
    double openTime = 0;  // the touch that asked for it may still be ending before that
};
