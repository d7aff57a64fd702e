/*
 * Keeps one bubble in line with what the player holds: the needed item's icon, else the ad's icon
 * if a video is ready, else none. Item updates, ready videos and mode changes of the building lead
 * to Refresh, which picks the icon and hands it to ShowIcon. Only ShowIcon adds, alters or removes
 * the bubble.
 */
#include "ui_widgets/bubbles/rules/ItemOrAdsBubble.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "core/time/Delay.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/repair/RepairableViewModeController.h"
#include "services/ads/AdsVostek.h"
#include "state/items/PlayerItems.h"

FIELDS(ItemOrAdsBubble, bubbleNode, needItem, groupKey, useCustomIcon, customIcon, AdTag, AdsIcon, useAds,
       _repairableViewController)

void ItemOrAdsBubble::OnEnable() {
    if (useAds) heard.To<&Self::Refresh>(AdsVostek::OnVideoReady);
    heard.To<&Self::OnItemChanged>(PlayerItems::ItemsUpdatedEventGlobal);
    // Away from home the listeners above are already on, but the building's mode isn't heard and
    // no first refresh is posted.
    if (!Player::IsAtHome()) return;
    if (_repairableViewController) heard.To<&Self::Refresh>(_repairableViewController->OnModeSet);
    Delay::Call({this, [this] { Refresh(); }});
}

void ItemOrAdsBubble::OnDisable() { heard.Stop(); }

void ItemOrAdsBubble::OnItemChanged(Player& player, int itemId, double) {
    if (Player::IsCurrent(&player) && itemId == needItem) Refresh();
}

void ItemOrAdsBubble::Refresh() { ShowIcon(IsAllowed() ? WantedIcon() : nullptr); }

bool ItemOrAdsBubble::IsAllowed() const {
    return !_repairableViewController ||
           _repairableViewController->Mode() == RepairableViewModeController::Modes::Normal;
}

Sprite* ItemOrAdsBubble::WantedIcon() const {
    // The item comes before the video: ads are asked about only when the count is 0.
    if (Item item = PlayerItems::Current()->GetItem(needItem); item.Count() != 0)
        return useCustomIcon && customIcon ? customIcon.Get() : item.Icon();
    return useAds && AdsVostek::RewardVideoReady(AdTag) ? AdsIcon.Get() : nullptr;
}

void ItemOrAdsBubble::ShowIcon(Sprite* icon) {
    if (!icon) {
        // The field is emptied along with the removal, so a later icon makes a new bubble.
        if (BubbleIcon* shown = std::exchange(bubbleIcon, nullptr)) shown->Remove();
    } else if (bubbleIcon && !bubbleIcon->IsLeaving()) {
        // A bubble that stays only changes its picture. One that is already leaving is replaced in
        // the branch below.
        bubbleIcon->Set(icon);
    } else if (BubbleNode* anchor = bubbleNode ? bubbleNode.Get() : Bubbles::GetBubbleNode(&GetObject())) {
        bubbleIcon =
            ExBubbleIcon::Icon(anchor->GroupAdd(groupKey, 0, /*recreateIfExists*/ false), icon, BubbleType::Drop);
    }
}
