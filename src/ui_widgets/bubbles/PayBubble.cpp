/*
 * Keeps the pay icon in a group with a fixed name, so it can be called repeatedly: the group is
 * added when there is pay for the current player to see, left alone if it already stands, and
 * removed otherwise. The vehicle's overload only prepares an anchor and hands over to the other
 * one.
 */
#include "ui_widgets/bubbles/PayBubble.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/Bubbles.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "engine/draw/Sprite.h"
#include "presentation/behaviours/BillboardRealtime.h"
#include "state/entities/EntityBase.h"
#include "state/items/ItemData.h"
#include "state/player/Player.h"

void PayBubble::Show(BubbleNode* anchor, const EntityBase* building, const ItemData* pay) {
    static constexpr std::string_view group = "pay";
    if (!anchor) return;
    const bool isSeen = pay && building && Player::IsCurrent(building->GetPlayer());
    if (!isSeen) anchor->GroupRemove(group);
    else if (!anchor->GroupFind(group)) ExBubbleIcon::Icon(anchor->GroupAdd(group), pay->icon, BubbleType::Drop);
}

void PayBubble::Show(SceneObject& vehicle, float height, const EntityBase* building, const ItemData* pay) {
    if (!Bubbles::Instance()) return;
    BubbleNode* anchor = Bubbles::GetBubbleNode(&vehicle, AxisUp * height);
    anchor->GetObject().GetOrAddComponent<BillboardRealtime>().NullifyZ = false;
    Show(anchor, building, pay);
}
