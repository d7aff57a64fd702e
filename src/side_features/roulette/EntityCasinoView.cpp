/*
 * Keeps the bubble over the wheel's building in step with what the player can do there. Init ties
 * the view to its entity, listens for changed items, ready videos and repairs, and makes the
 * bubble; each of these events ends in Check, which works out the icon afresh. Nothing about the
 * last icon is remembered, so Check may be called at any time and in any order.
 */
#include "side_features/roulette/EntityCasinoView.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/repair/ComponentRepairable.h"
#include "services/ads/AdsVostek.h"
#include "side_features/roulette/EntityCasino.h"
#include "state/items/PlayerItems.h"

FIELDS(EntityCasinoView, animator)

static constexpr std::string_view ChipBubble = "FreeChip";

void EntityCasinoView::Init(EntityBase* entity, EntityData&) {
    // Once an owner is set, a second Init returns here, so the listeners and the bubble aren't
    // added twice. An entity of another kind leaves the owner empty.
    if (owner || !(owner = dynamic_cast<EntityCasino*>(entity))) return;
    // A visitor's chips are of no use at a friend's.
    if (!Player::IsCurrent(owner->GetPlayer())) return;
    PlayerItems::ItemsUpdatedEventGlobal.Add<&EntityCasinoView::OnItemsChanged>(this);
    AdsVostek::OnVideoReady.Add<&EntityCasinoView::Check>(this);
    ComponentRepairable::OnRepaired.Add<&EntityCasinoView::OnRepaired>(this);
    if (::BubbleNode* anchor = BubbleNode()) {
        BubbleGroup* group = anchor->GroupAdd(ChipBubble);
        bubble = ExBubbleIcon::Icon(group, owner->ChipIcon(), BubbleType::Drop);
        // Whoever shows all bubbles again shows this one too.
        group->OnShow.Add<&EntityCasinoView::Check>(this);
    }
    Check();
}

void EntityCasinoView::OnStart() {
    if (animator) animator->SetBool("on", true);
}

BubbleNode* EntityCasinoView::BubbleNode() const { return owner ? owner->GetBubbleNode() : nullptr; }

void EntityCasinoView::OnItemsChanged(Player& player, int, double) {
    if (Player::IsCurrent(&player)) Check();
}

void EntityCasinoView::OnRepaired(EntityBase& repaired) {
    if (&repaired == owner) Check();
}

void EntityCasinoView::Check() {
    ::BubbleNode* anchor = BubbleNode();
    if (!anchor || !bubble) return;
    Sprite* icon = nullptr;
    if (owner->IsUsable()) {
        // Chips go first: a video is offered only when the player has none at all. While the
        // building needs repair neither is looked at, and the bubble is hidden.
        if (PlayerItems::Current()->ItemCount(owner->ChipId()) != 0) icon = owner->ChipIcon();
        else if (AdsVostek::RewardVideoReady(owner->AdTag())) icon = owner->AdsIcon();
    }
    if (!icon) return anchor->SetHidden(true);
    bubble->Set(icon);
    anchor->UpdateHidden();
}
