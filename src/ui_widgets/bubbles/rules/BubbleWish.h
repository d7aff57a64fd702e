#pragma once

#include "camera/bubbles/BubbleIcon.h"
#include "quests/orders/QuestInfo.h"

class Player;

// The first thing that somebody asks for; in its corner what is missing besides, or a tick once he can be served.
class BubbleWish : public BubbleIcon {
    OBJECT(BubbleWish, BubbleIcon)
public:
    void Init(const SharedOrder& value);
    bool IsOf(const SharedOrder& other) const { return other && order.lock() == other; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnItemsUpdated(Player& player, int, double) { Refresh(&player); }
    void Refresh(const Player* player);

    Ref<SceneObject> ready, besides;
    Ref<Image> missing;

    std::weak_ptr<QuestInfo> order;
};
