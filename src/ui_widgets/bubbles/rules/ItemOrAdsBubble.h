#pragma once

#include "engine/object/Listening.h"
#include "engine/scene/Component.h"

namespace Engine {
class Sprite;
}
class BubbleIcon;
class BubbleNode;
class Player;
class RepairableViewModeController;

// Tells that the player holds the item which its object needs, or else that a video would bring it. Taps are left to
// the object.
class ItemOrAdsBubble : public Component {
    OBJECT(ItemOrAdsBubble, Component)
public:
    virtual void Refresh();

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void OnItemChanged(Player& player, int itemId, double difference);
    // Not while its building waits for a repair.
    bool IsAllowed() const;
    // None removes the bubble.
    void ShowIcon(Sprite* icon);

    Ref<Sprite> customIcon;

private:
    Sprite* WantedIcon() const;

    Ref<BubbleNode> bubbleNode;  // that of its own object, unless another is named
    int needItem = 0;
    std::string groupKey = "need_item";
    bool useCustomIcon = false;
    bool useAds = false;
    std::string AdTag;
    Ref<Sprite> AdsIcon;
    Ref<RepairableViewModeController> _repairableViewController;

    Ref<BubbleIcon> bubbleIcon;
    Listening heard{this};
};
