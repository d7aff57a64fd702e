/*
 * Shows how much of one item the player has against how much is needed. Init and OnEnable both go
 * through Follow, which listens for item changes only at home but draws in either case; OnDisable
 * ends the listening.
 */
#include "ui_widgets/bubbles/legacy/ItemProgressBubble.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "state/items/PlayerItems.h"
#include "ui/lists/GUIItem.h"

FIELDS(ItemProgressBubble, CountText, ItemImage)

void ItemProgressBubble::Init(Item needed, Callback<> tapAction) {
    myItem = std::move(needed);
    onTap = std::move(tapAction);
    Follow();
}

void ItemProgressBubble::Follow() {
    if (Player::IsAtHome()) PlayerItems::ItemsUpdatedEventGlobal.AddOnce<&ItemProgressBubble::OnItemChanged>(this);
    Refresh();
}

void ItemProgressBubble::Refresh() {
    // OnEnable can come before Init, when there is no item to draw yet.
    if (!myItem) return;
    double have = PlayerItems::Current()->ItemCount(myItem.Id()), need = myItem.Count();
    ItemImage->SetSprite(myItem.Icon());
    CountText->SetText(Format("{0}/{1}", have, need));
    // Having exactly enough is good: 5/5 gets the good colour, 4/5 the bad one.
    CountText->SetColor(need <= have ? GUIItem::GoodColor() : GUIItem::BadColor());
}

void ItemProgressBubble::OnItemChanged(Player&, int itemId, double) {
    if (itemId == myItem.Id()) Refresh();
}

void ItemProgressBubble::OnEnable() {
    Base::OnEnable();
    Follow();
}

void ItemProgressBubble::OnDisable() {
    PlayerItems::ItemsUpdatedEventGlobal.Remove<&ItemProgressBubble::OnItemChanged>(this);
    Base::OnDisable();
}
